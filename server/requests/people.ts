import { between, exactly, id, listOf, text } from '../check';
import { refusal, sessionRequest } from './request';
import { onlineEvent } from '../live/presence';
import { correspondentsOf, peopleNamed } from '../world/search';
import { userRecord } from '../world/views';

const LONGEST_PAGE = 200;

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

  globalUserSearch: sessionRequest(
    { query: text, count: between(1, LONGEST_PAGE), offset: exactly(0) },
    ({ query, count }, { backend: { world } }) =>
      peopleNamed(world, query)
        .slice(0, count)
        .map((person) => ({
          id: person.id,
          display_name: userRecord(person).name,
          first_name: person.name,
          last_name: person.lastname,
          photo_small: person.avatar ?? '',
          handle: person.handle ?? null,
          joined_date: person.joined,
        })),
  ),

  /** Whom one has written with, by name, so that a new message can't shift the pages. */
  getContacts: sessionRequest(
    { offset: between(0, Infinity), limit: between(1, LONGEST_PAGE) },
    ({ offset, limit }, { backend: { world }, person }) =>
      correspondentsOf(world, person.id)
        .map((contact) => ({ ...userRecord(contact), phone: contact.phone }))
        .sort((a, b) => a.name.localeCompare(b.name, 'ru') || a.id - b.id)
        .slice(offset, offset + limit),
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
