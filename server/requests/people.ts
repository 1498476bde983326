import { onlineEvent } from '../live/presence';
import { userRecord } from '../world/views';
import { id, listOf } from './check';
import { refusal, sessionRequest } from './request';

export const peopleRequests = {
  getUser: sessionRequest({ userId: id }, ({ userId }, { backend: { world } }) => {
    const person = world.people.get(userId);
    return person ? userRecord(person) : refusal('NOT_FOUND');
  }),

  getUsers: sessionRequest({ userIds: listOf(id, 1) }, ({ userIds }, { backend: { world } }) =>
    userIds.flatMap((userId) => {
      const person = world.people.get(userId);
      return person ? [userRecord(person)] : [];
    }),
  ),

  subscribeOnline: sessionRequest(
    { data: listOf(id, 1) },
    ({ data }, { backend: { world }, connection }) => {
      for (const userId of new Set(data)) {
        connection.watched.add(userId);
        const person = world.people.get(userId);
        if (person) connection.push(onlineEvent(person));
      }
    },
  ),
};
