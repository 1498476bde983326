import { channelTalks } from './channels';
import { familyTalks } from './family';
import { friendTalks } from './friends';
import { notes } from './notes';
import { bots, channels, groups, people } from './people';
import { stories } from './stories';
import type { Content } from './types';
import { workTalks } from './work';

export const content: Content = {
  people,
  groups,
  channels,
  bots,
  conversations: [
    ...familyTalks,
    ...friendTalks,
    ...workTalks,
    ...channelTalks,
    ...notes,
    ...stories,
  ],
};
