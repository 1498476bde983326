import type { StoryPost } from '@/stories/types';

import type { StoredMessage } from './records';
import { now, type World } from './world';

const LIFE_SECONDS = 24 * 3600;

/** Oldest first, as they are played; `live`: those of the last day. */
export const storiesOf = (world: World, author: number, live: boolean): StoryPost[] => {
  const posts = world.walls.get(author)?.messages ?? [];
  const since = live ? now() - LIFE_SECONDS : 0;
  return posts.filter(({ date }) => date >= since).map((post) => storyRecord(world, post));
};

const storyRecord = (world: World, { id, from, text, attachments, date }: StoredMessage) => ({
  id,
  authorId: from,
  text,
  attachments: attachments ?? [],
  created: date,
  edited: 0,
  commentCount:
    world.findChat(from, { chatId: id, chatType: 'external-resource' })?.messages.length ?? 0,
});
