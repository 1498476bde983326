/** Phones that ring, and stop ringing: over the socket, and by push where the app sleeps. */
import type { Backend } from '../../backend';
import type { Call } from '../../world/calls';
import { userRecord } from '../../world/views';
import { refFor } from '../../world/world';
import type { Connection } from '../connections';
import { pushCancelledRing, pushRing } from '../pushes';
import { tellFact } from './tell';

const ringFor = ({ world }: Backend, { chat, caller, media, createdAt, expiresAt }: Call) => {
  const person = world.people.get(caller);
  const { name, avatar = null } = person ? userRecord(person) : { name: null };
  const from = { userId: caller, name, avatar };
  return (member: number) => ({ media, from, ...refFor(chat, member), createdAt, expiresAt });
};

export const ring = (backend: Backend, call: Call) => {
  const ringAt = ringFor(backend, call);
  for (const member of call.ringing) {
    const facts = ringAt(member);
    tellFact(backend, call, 'callIncoming', [member], facts);
    pushRing(backend, member, { callId: call.id, seq: call.seq, ...facts });
  }
};

/** A device that comes on the line, or whose user has just ended another call, hears who is waiting. */
export const ringAgain = (backend: Backend, userId: number, only?: Connection) => {
  for (const call of backend.world.calls.values()) {
    if (!call.ringing.has(userId)) continue;
    const facts = ringFor(backend, call)(userId);
    const event = { type: 'callIncoming', data: { callId: call.id, seq: ++call.seq, ...facts } };
    if (only) only.push(event);
    else backend.connections.push(userId, event);
  }
};

/** Somebody has answered or refused on one device: the others fall silent. */
export const silence = (backend: Backend, call: Call, userId: number, by: Connection) => {
  if (!call.ringing.delete(userId)) return;
  const facts = { by: { userId, deviceUuid: by.uuid } };
  tellFact(backend, call, 'callAccepted', [userId], facts, by);
  pushCancelledRing(backend, userId, call.id, by.uuid);
};

/** The app stops its ring by itself, but the phone's own screen has to be told. */
export const silenceAll = (backend: Backend, call: Call) => {
  for (const userId of call.ringing) pushCancelledRing(backend, userId, call.id);
  call.ringing.clear();
};

export const noteRinging = (backend: Backend, call: Call, userId: number) => {
  if (call.state === 'ringing' && call.ringing.has(userId)) {
    tellFact(backend, call, 'callRinging', [call.caller]);
  }
};
