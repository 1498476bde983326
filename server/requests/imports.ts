import { filledText } from '../check';
import { channelRequest } from './channelRequest';
import { refusal } from './request';
import { botsOf, MOST_BOTS } from '../world/bots';

/** A whole link, or only the channel's name. */
const SOURCE = /^(?:(?:https?:\/\/)?t\.me\/(?:s\/)?|@)?([a-z]\w{3,30}[a-z\d])\/?$/i;

export const importRequests = {
  /** A new import takes the place of the one that runs. */
  startChannelImport: channelRequest(
    'manager',
    { tgLink: filledText },
    ({ tgLink }, { backend: { world }, person, channel }) => {
      const [, tgChannel] = SOURCE.exec(tgLink) ?? [];
      if (!tgChannel) return refusal('BAD_LINK');
      // Each import takes a bot of its own.
      if (botsOf(world, person.id).length >= MOST_BOTS) return refusal('LIMIT');
      channel.import = {
        tgChannel,
        phase: 'backfill',
        stopped: false,
        imported: 0,
        startedBy: person.id,
        nextAt: 0,
      };
    },
  ),

  getChannelImportStatus: channelRequest('manager', {}, (_, { channel }) => {
    if (!channel.import) return { status: true };
    const { tgChannel, phase, stopped, imported } = channel.import;
    return { status: true, import: { tgChannel, phase, stopped, imported } };
  }),

  stopChannelImport: channelRequest('manager', {}, (_, { channel }) => {
    if (!channel.import) return refusal('NOT_FOUND');
    channel.import.stopped = true;
  }),
};
