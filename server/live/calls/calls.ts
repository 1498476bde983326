/** How calls begin, go on and end. */
import { randomUUID } from 'node:crypto';

import type { CallMedia } from '@/calls/types';

import type { Backend } from '../../backend';
import { clock } from '../../clock';
import { callIn, takesPart, type Call, type Participant } from '../../world/calls';
import type { Chat } from '../../world/records';
import type { Connection } from '../connections';
import { sendMessage } from '../talk';
import { closeRoom, leaveRoom } from './media';
import { ring, ringAgain, silence, silenceAll } from './rings';
import { tellFact, tellRunning } from './tell';

const RING_MS = 45_000;
/** The caller sees for a moment that it rings. */
const BUSY_AFTER_MS = 1500;
/** Devices tell every 25 seconds that they are still in the call. */
const SILENCE_MS = 90_000;
/** How long a device without a line is waited for: in a call, and while it still dials. */
const LOST_MS = 45_000;
const DIAL_LOST_MS = 15_000;

interface Device {
  person: { id: number };
  connection: Connection;
}

const isOnLine = ({ connections }: Backend, userId: number, { uuid }: Participant) =>
  connections.of(userId).some((connection) => connection.uuid === uuid);

const callOf = ({ world }: Backend, userId: number, except?: Call) =>
  [...world.calls.values()].find(
    (call) => call !== except && call.state !== 'ended' && call.participants.has(userId),
  );

/**
 * Nobody is in two calls. What the device itself or a lost one was in ends here; a call on another device
 * is handed back as the one in the way.
 */
export const callInTheWay = (
  backend: Backend,
  { person, connection }: Device,
  wanted?: Call,
): Call | undefined => {
  const other = callOf(backend, person.id, wanted);
  const participant = other?.participants.get(person.id);
  if (!other || !participant) return undefined;
  const isElsewhere = participant.uuid !== connection.uuid;
  if (isElsewhere && isOnLine(backend, person.id, participant)) return other;
  leaveCall(backend, other, person.id);
  return undefined;
};

/** Whoever calls anew, while the other one isn't there any more, wants them to ring again. */
export const endLostCall = (backend: Backend, call: Call, userId: number, clientCallId: string) => {
  const { chat, participants, state } = call;
  const isRepeated = participants.get(userId)?.clientCallId === clientCallId;
  const isOtherThere = [...participants].some(
    ([id, participant]) => id !== userId && isOnLine(backend, id, participant),
  );
  if (chat.type !== 'user' || isRepeated || isOtherThere) return;
  endCall(backend, call, state === 'ringing' ? 'cancelled' : 'completed');
};

/** Joins the call that the chat has already, if any. */
export const startCall = (
  backend: Backend,
  device: Device,
  chat: Chat,
  { media, clientCallId }: { media: CallMedia; clientCallId: string },
): Call => {
  const { person, connection } = device;
  const running = callIn(backend.world, chat);
  if (running) {
    const isRepeated = running.participants.get(person.id)?.clientCallId === clientCallId;
    if (!isRepeated) joinCall(backend, device, running, clientCallId);
    return running;
  }

  const startedAt = clock.now();
  const free = [...chat.members].filter((id) => id !== person.id && !isTalking(backend, id));
  const isBusy = chat.type === 'user' && !free.length;
  const call: Call = {
    id: randomUUID(),
    chat,
    caller: person.id,
    media,
    state: 'ringing',
    seq: 0,
    createdAt: startedAt,
    expiresAt: startedAt + (isBusy ? BUSY_AFTER_MS : RING_MS),
    ringing: new Set(free),
    participants: new Map([
      [person.id, { uuid: connection.uuid, heardAt: startedAt, clientCallId }],
    ]),
    lost: new Map(),
    replaced: new Set(),
    talked: new Set([person.id]),
    isDirect: chat.type === 'user',
    moderators: new Set(),
    spotlight: null,
    removed: new Set(),
  };
  backend.world.calls.set(call.id, call);
  ring(backend, call);
  tellRunning(backend, call);
  backend.companions.noticeCall(backend, call);
  return call;
};

const isTalking = (backend: Backend, userId: number) => {
  const participant = callOf(backend, userId)?.participants.get(userId);
  return participant !== undefined && isOnLine(backend, userId, participant);
};

/** From a second device it takes the place of the first. */
export const joinCall = (
  backend: Backend,
  { person, connection }: Device,
  call: Call,
  clientCallId?: string,
) => {
  const { uuid } = connection;
  const heardAt = clock.now();
  const former = call.participants.get(person.id);
  // The other side still holds the line to whom was there before.
  if (former) call.isDirect = false;
  if (former && former.uuid !== uuid) sendOutDevice(backend, call, person.id, former);
  const lost = call.lost.get(person.id);
  if (lost) call.replaced.add(lost);
  call.replaced.delete(uuid);
  call.participants.set(person.id, { uuid, heardAt, clientCallId });
  call.talked.add(person.id);
  if (call.state === 'ringing' && call.participants.size > 1) {
    call.state = 'active';
    call.answeredAt = heardAt;
    // Those who waited send no heartbeats before that.
    for (const participant of call.participants.values()) participant.heardAt = heardAt;
  }
  silence(backend, call, person.id, connection);
  const by = { userId: person.id, deviceUuid: uuid };
  if (person.id !== call.caller) tellFact(backend, call, 'callAccepted', [call.caller], { by });
  tellRunning(backend, call);
};

const sendOutDevice = (
  backend: Backend,
  call: Call,
  userId: number,
  { uuid }: Pick<Participant, 'uuid'>,
) => {
  call.replaced.add(uuid);
  for (const connection of backend.connections.of(userId)) {
    if (connection.uuid === uuid) tellReplaced(backend, userId, connection);
  }
  leaveRoom(backend, call, userId, uuid);
};

/** A device that was away then hears of it when it comes on the line. */
export const tellReplaced = ({ world }: Backend, userId: number, connection: Connection) => {
  for (const call of world.calls.values()) {
    if (call.state === 'ended' || !call.replaced.has(connection.uuid)) continue;
    const data = { callId: call.id, seq: ++call.seq, userId, by: { userId } };
    connection.push({ type: 'callParticipantRemoved', data });
  }
};

/** A group goes on ringing for the others. */
export const declineCall = (backend: Backend, call: Call, userId: number, by?: Connection) => {
  if (!call.ringing.has(userId)) return;
  if (call.chat.type === 'user') endCall(backend, call, 'declined');
  else if (by) silence(backend, call, userId, by);
};

export const leaveCall = (backend: Backend, call: Call, userId: number) => {
  const participant = call.participants.get(userId);
  call.lost.delete(userId);
  if (call.state === 'ended' || !participant) return;
  call.participants.delete(userId);
  leaveRoom(backend, call, userId, participant.uuid);
  if (call.spotlight === userId) call.spotlight = null;
  if (call.state === 'ringing') endCall(backend, call, 'cancelled');
  else if (call.chat.type === 'user' || !call.participants.size) {
    endCall(backend, call, 'completed');
  } else {
    tellRunning(backend, call);
    ringAgain(backend, userId);
  }
};

export const endCall = (backend: Backend, call: Call, reason: string) => {
  const { chat, caller, media, answeredAt } = call;
  const talking = [...call.participants.keys()];
  call.state = 'ended';
  call.endReason = reason;
  call.participants.clear();
  closeRoom(backend, call);
  silenceAll(backend, call);
  tellFact(backend, call, 'callEnded', chat.members, { reason });
  const durationMs = answeredAt && clock.now() - answeredAt;
  const line = { type: 'call', media, outcome: reason, durationMs } as const;
  call.lineId = sendMessage(backend, chat, { from: caller, text: '', attachments: [line] }).id;
  for (const userId of talking) ringAgain(backend, userId);
};

/** Whoever was given up for lost is in again. */
export const noteAlive = (backend: Backend, device: Device, call: Call) => {
  const { person, connection } = device;
  if (call.state === 'ended' || !takesPart(call, person.id, connection.uuid)) return;
  const participant = call.participants.get(person.id);
  if (participant) Object.assign(participant, { heardAt: clock.now(), isMissed: false });
  else joinCall(backend, device, call);
};

/** Its absence counts from now on, until it tells that it is still in the call. */
export const noteLostLine = (backend: Backend, userId: number, uuid: string) => {
  for (const { participants } of backend.world.calls.values()) {
    const participant = participants.get(userId);
    if (participant?.uuid !== uuid || isOnLine(backend, userId, participant)) continue;
    Object.assign(participant, { heardAt: clock.now(), isMissed: true });
  }
};

/** Ends rings that nobody answered, and takes out devices that fell silent. */
export const settleCalls = (backend: Backend, time = clock.now()) => {
  for (const call of backend.world.calls.values()) {
    if (call.state === 'ended') continue;
    const isOver = call.expiresAt <= time;
    if (isOver && call.state === 'ringing') {
      endCall(backend, call, call.chat.type === 'user' && !call.ringing.size ? 'busy' : 'missed');
    } else if (isOver) silenceAll(backend, call);
    for (const [userId, participant] of call.participants) {
      const patience = patienceWith(backend, call, userId, participant);
      if (participant.heardAt + patience > time) continue;
      leaveCall(backend, call, userId);
      call.lost.set(userId, participant.uuid);
    }
  }
};

const patienceWith = (backend: Backend, call: Call, userId: number, participant: Participant) => {
  const isDialling = call.state === 'ringing';
  const isThere = isOnLine(backend, userId, participant) && !participant.isMissed;
  if (isThere) return isDialling ? Infinity : SILENCE_MS;
  return isDialling ? DIAL_LOST_MS : LOST_MS;
};

/** Hands a signal to the other device in the call; false when it can't be reached. */
export const passSignal = (
  { connections }: Backend,
  call: Call,
  from: number,
  payload: unknown,
) => {
  const other = [...call.participants].find(([userId]) => userId !== from);
  if (!other) return false;
  const [userId, { uuid }] = other;
  const data = { callId: call.id, toDeviceUuid: uuid, payload };
  const isThere = connections.of(userId).some((connection) => connection.uuid === uuid);
  if (isThere) connections.push(userId, { type: 'callP2pSignal', data });
  return isThere;
};
