import { channelRecord } from '../world/views';
import { sessionRequest } from './request';

export const channelRequests = {
  getMyChannels: sessionRequest({}, (_, { backend: { world }, person }) => ({
    channels: [...world.channels.values()]
      .filter(({ roles }) => roles.has(person.id))
      .map((channel) => channelRecord(channel, person.id)),
  })),
};
