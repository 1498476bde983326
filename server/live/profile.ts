import type { Backend } from '../backend';
import type { Person } from '../world/records';

/** Everybody who talks with them may show their name somewhere, and then looks it up again. */
export const tellProfile = ({ world, connections }: Backend, { id }: Person) => {
  const acquaintances = new Set([id]);
  for (const { type, members } of world.chatsOf(id)) {
    if (type !== 'channel') for (const member of members) acquaintances.add(member);
  }
  for (const connection of connections.all) {
    const { person, watched } = connection;
    if (person && (acquaintances.has(person.id) || watched.has(id))) {
      connection.push({ type: 'changeUserProfileHappened', data: { user: { id } } });
    }
  }
};
