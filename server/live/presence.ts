import type { Backend } from '../backend';
import type { Person } from '../world/records';
import { now } from '../world/world';

export const onlineEvent = ({ id, online, lastSeen }: Person) => ({
  type: 'online',
  data: { userId: id, status: online ? 1 : 0, lastSeen: online ? now() : lastSeen },
});

/** Online by a connection, or as one of those who always are. */
export const settlePresence = (backend: Backend, person: Person) => {
  const isConnected = backend.connections.of(person.id).length > 0;
  setOnline(backend, person, isConnected || person.staysOnline);
};

export const setOnline = ({ connections }: Backend, person: Person, online: boolean) => {
  if (person.online === online) return;
  person.online = online;
  person.lastSeen = now();
  for (const connection of connections.all) {
    if (connection.watched.has(person.id)) connection.push(onlineEvent(person));
  }
};
