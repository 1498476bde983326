/** How calls begin, go on and end. The media themselves don't pass here. */
import { randomUUID } from 'node:crypto';

import type { CallMedia } from '@/calls/types';

import type { Backend } from '../backend';
import type { Connection } from './connections';
import { leaveRoom, muteInRoom } from './rooms';
import { sendMessage } from './talk';
import { callIn, callRecord, canBeJoined, type Call } from '../world/calls';
import type { Chat } from '../world/records';
import { userRecord } from '../world/views';
import { refFor } from '../world/world';

const RING_MS = 45_000;
/** Three heartbeats and a little. */
const SILENCE_MS = 80_000;

interface Device {
  person: { id: number };
  connection: Connection;
}

const tell = (
  { connections }: Backend,
  call: Call,
  type: string,
  to: Iterable<number>,
  facts: object = {},
  except?: Connection,
) => {
  const data = { callId: call.id, seq: ++call.seq, ...facts };
  for (const userId of to) connections.push(userId, { type, data }, except);
};

const tellRunning = ({ connections }: Backend, call: Call) => {
  if (!canBeJoined(call)) return;
  for (const member of call.chat.members) {
    const data = { ...refFor(call.chat, member), ...callRecord(call) };
    connections.push(member, { type: 'callActive', data });
  }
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
  if (running && (running.caller !== person.id || running.clientCallId !== clientCallId)) {
    joinCall(backend, device, running);
  }
  if (running) return running;

  const startedAt = Date.now();
  const call: Call = {
    id: randomUUID(),
    chat,
    caller: person.id,
    media,
    clientCallId,
    state: 'ringing',
    seq: 0,
    createdAt: startedAt,
    expiresAt: startedAt + RING_MS,
    participants: new Map([[person.id, { uuid: connection.uuid, heardAt: startedAt }]]),
    moderators: new Set(),
    spotlight: null,
    removed: new Set(),
  };
  backend.world.calls.set(call.id, call);
  ring(backend, call);
  tellRunning(backend, call);
  return call;
};

const ring = (backend: Backend, call: Call) => {
  const { chat, caller, media, createdAt, expiresAt } = call;
  const person = backend.world.people.get(caller);
  if (!person) return;
  const { name, avatar } = userRecord(person);
  const from = { userId: caller, name, avatar };
  for (const member of chat.members) {
    if (member === caller) continue;
    const facts = { media, from, ...refFor(chat, member), createdAt, expiresAt };
    tell(backend, call, 'callIncoming', [member], facts);
  }
};

export const noteRinging = (backend: Backend, call: Call, userId: number) => {
  if (call.state === 'ringing' && userId !== call.caller) {
    tell(backend, call, 'callRinging', [call.caller]);
  }
};

export const joinCall = (backend: Backend, { person, connection }: Device, call: Call) => {
  const heardAt = Date.now();
  call.participants.set(person.id, { uuid: connection.uuid, heardAt });
  if (call.state === 'ringing') {
    call.state = 'active';
    call.answeredAt = heardAt;
    // Those who waited send no heartbeats before that.
    for (const participant of call.participants.values()) participant.heardAt = heardAt;
  }
  const by = { userId: person.id, deviceUuid: connection.uuid };
  tell(backend, call, 'callAccepted', new Set([call.caller, person.id]), { by }, connection);
  tellRunning(backend, call);
};

/** A group goes on ringing for the others. */
export const declineCall = (backend: Backend, call: Call, userId: number) => {
  const isCallee = call.state === 'ringing' && call.chat.type === 'user' && userId !== call.caller;
  if (isCallee) endCall(backend, call, 'declined');
};

export const leaveCall = (backend: Backend, call: Call, userId: number) => {
  const participant = call.participants.get(userId);
  if (call.state === 'ended' || !participant) return;
  call.participants.delete(userId);
  leaveRoom(backend, call, userId, participant.uuid);
  if (call.state === 'ringing') endCall(backend, call, 'cancelled');
  else if (call.chat.type === 'user' || !call.participants.size) {
    endCall(backend, call, 'completed');
  } else tellRunning(backend, call);
};

export const endCall = (backend: Backend, call: Call, reason: string) => {
  const { chat, caller, media, answeredAt } = call;
  call.state = 'ended';
  call.endReason = reason;
  call.participants.clear();
  backend.rooms.end(call.id);
  tell(backend, call, 'callEnded', chat.members, { reason });
  const durationMs = answeredAt && Date.now() - answeredAt;
  const line = { type: 'call', media, outcome: reason, durationMs } as const;
  sendMessage(backend, chat, { from: caller, text: '', attachments: [line] });
};

/** Ends rings that nobody answered, and takes out devices that fell silent. */
export const settleCalls = (backend: Backend, time = Date.now()) => {
  for (const call of backend.world.calls.values()) {
    if (call.state === 'ringing' && call.expiresAt <= time) endCall(backend, call, 'missed');
    if (call.state !== 'active') continue;
    for (const [userId, { heardAt }] of call.participants) {
      if (heardAt + SILENCE_MS <= time) leaveCall(backend, call, userId);
    }
  }
};

const tellParticipants = (backend: Backend, call: Call, type: string, facts: object) =>
  tell(backend, call, type, [...call.participants.keys()], facts);

export const showToAll = (backend: Backend, call: Call, userId: number | null) => {
  call.spotlight = userId;
  tellParticipants(backend, call, 'callSpotlight', { userId });
};

export const setModerator = (backend: Backend, call: Call, userId: number, moderator: boolean) => {
  call.moderators.delete(userId);
  if (moderator) call.moderators.add(userId);
  tellParticipants(backend, call, 'callModeratorChanged', { userId, moderator });
};

export const muteParticipant = (backend: Backend, call: Call, userId: number, by: number) => {
  muteInRoom(backend, call, userId);
  tellParticipants(backend, call, 'callParticipantMuted', { userId, by: { userId: by } });
};

export const askToUnmute = (backend: Backend, call: Call, userId: number, by: number) =>
  tell(backend, call, 'callUnmuteRequested', [userId], { by: { userId: by } });

export const removeParticipant = (backend: Backend, call: Call, userId: number, by: number) => {
  tellParticipants(backend, call, 'callParticipantRemoved', { userId, by: { userId: by } });
  call.removed.add(userId);
  call.moderators.delete(userId);
  if (call.spotlight === userId) call.spotlight = null;
  leaveCall(backend, call, userId);
};

export const turnIntoVideo = (backend: Backend, call: Call) => {
  call.media = 'video';
  tellParticipants(backend, call, 'callMediaChanged', { media: 'video' });
  tellRunning(backend, call);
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
