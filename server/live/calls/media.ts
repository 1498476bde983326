/** What calls want of the media server: each has a room there, named as the call. */
import type { Backend } from '../../backend';
import { clock } from '../../clock';
import type { Call } from '../../world/calls';
import type { Person } from '../../world/records';
import { userRecord } from '../../world/views';
import type { Connection } from '../connections';

const identityOf = (userId: number, uuid: string) => `${userId}:${uuid}`;

/** The room is at the address by which the device knows the server. */
const addressFor = ({ socket }: Connection) => {
  const { host, 'x-forwarded-proto': outside } = socket.handshake.headers;
  return `${outside === 'https' ? 'wss' : 'ws'}://${host}`;
};

/** Only the device that takes part may join the room. */
export const grantMedia = (
  { rooms, faults }: Backend,
  call: Call,
  { person, connection }: { person: Person; connection: Connection },
) => {
  const none = { url: null, token: null, expiresAt: null };
  if (call.participants.get(person.id)?.uuid !== connection.uuid) return none;
  if (faults.calls.refusesMedia) return { ...none, mediaError: true };
  const expiresAt = clock.now() + faults.calls.grantLifeMs;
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

export const closeRoom = ({ rooms }: Backend, call: Call) => rooms.end(call.id);
