/** What calls want of the media server: each has a room there, named as the call. */
import type { Backend } from '../backend';
import type { Connection } from './connections';
import type { Call } from '../world/calls';
import type { Person } from '../world/records';
import { userRecord } from '../world/views';

const GRANT_LIFE_MS = 3_600_000;

const identityOf = (userId: number, uuid: string) => `${userId}:${uuid}`;

/** The room is at the address by which the device knows the server. */
const addressFor = ({ socket }: Connection) => {
  const { host, 'x-forwarded-proto': outside } = socket.handshake.headers;
  return `${outside === 'https' ? 'wss' : 'ws'}://${host}`;
};

export const grantRoom = (
  { rooms }: Backend,
  call: Call,
  person: Person,
  connection: Connection,
) => {
  const expiresAt = Date.now() + GRANT_LIFE_MS;
  const token = rooms.grants.issue({
    identity: identityOf(person.id, connection.uuid),
    name: userRecord(person).name,
    room: call.id,
    canPublish: true,
    expiresAt,
  });
  return { url: addressFor(connection), token, expiresAt };
};

export const leaveRoom = ({ rooms }: Backend, call: Call, userId: number, uuid: string) =>
  rooms.remove(call.id, identityOf(userId, uuid));

export const muteInRoom = ({ rooms }: Backend, call: Call, userId: number) => {
  const participant = call.participants.get(userId);
  if (participant) rooms.mute(call.id, identityOf(userId, participant.uuid));
};
