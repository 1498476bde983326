import type { CallMedia } from '@/calls/types';

import { filledText, id, listOf, oneOf, record, uuid } from '../check';
import { chatFields, sessionRequest, type Session } from './request';
import { declineCall, joinCall, leaveCall, noteRinging, startCall } from '../live/calls';
import { callIn, callRecord, canBeJoined, type Call } from '../world/calls';
import { memberStatus } from '../world/rights';

const MOST_ASKED = 100;

/** Calls have no list of errors: a reply without `error` is a success. */
const failure = (error: string) => ({ error });

const callFor = ({ backend, person }: Session, callId: string) => {
  const call = backend.world.calls.get(callId);
  return call?.chat.members.has(person.id) ? call : undefined;
};

const callRequest = (act: (call: Call, session: Session) => unknown) =>
  sessionRequest({ callId: filledText }, ({ callId }, session) => {
    const call = callFor(session, callId);
    return call ? (act(call, session) ?? {}) : failure('NOT_FOUND');
  });

/** The same without an answer. */
const callNotice = (note: (call: Call, session: Session) => void) =>
  sessionRequest({ callId: filledText }, ({ callId }, session) => {
    const call = callFor(session, callId);
    if (call) note(call, session);
  });

/** There is no media server, so nobody gets a way in. */
const noGrant = { url: null, token: null, expiresAt: null, mediaMode: 'sfu' };

const rights = ({ caller }: Call) => ({
  callerId: caller,
  moderatorIds: [],
  spotlightUserId: null,
});

export const callRequests = {
  callStart: sessionRequest(
    {
      chatId: id,
      chatType: oneOf('user', 'group'),
      media: oneOf<CallMedia>('audio', 'video'),
      clientCallId: uuid,
    },
    ({ chatId, chatType, ...wanted }, session) => {
      const { backend, person } = session;
      const ref = { chatId, chatType };
      const chat = backend.world.openChat(person.id, ref);
      const mayCall = memberStatus(backend.world, person.id, ref).canSendMessages;
      if (!chat || !mayCall || chat.members.size < 2) return failure('FORBIDDEN');
      const call = startCall(backend, session, chat, wanted);
      return { callId: call.id, seq: call.seq, state: call.state, ...noGrant, ...rights(call) };
    },
  ),

  callAccept: callRequest((call, session) => {
    if (call.state === 'ended') return failure('ENDED');
    if (call.participants.has(session.person.id)) return failure('ALREADY_ACCEPTED');
    joinCall(session.backend, session, call);
    return { seq: call.seq, ...noGrant, ...rights(call) };
  }),

  callRinging: callNotice((call, { backend, person }) => noteRinging(backend, call, person.id)),

  callDecline: callRequest((call, { backend, person }) => declineCall(backend, call, person.id)),

  callHangup: callRequest((call, { backend, person }) => leaveCall(backend, call, person.id)),

  callHeartbeat: callNotice((call, { person }) => {
    const participant = call.participants.get(person.id);
    if (participant) participant.heardAt = Date.now();
  }),

  callState: callRequest((call) => ({
    call: {
      callId: call.id,
      state: call.state,
      endReason: call.endReason,
      seq: call.seq,
      members: [...call.participants.keys()],
      ...rights(call),
    },
    ...noGrant,
  })),

  getActiveCalls: sessionRequest(
    { chats: listOf(record(chatFields), 1, MOST_ASKED) },
    ({ chats }, { backend: { world }, person }) => ({
      calls: chats.flatMap((ref) => {
        const chat = world.findChat(person.id, ref);
        const call = chat?.members.has(person.id) && callIn(world, chat);
        return call && canBeJoined(call) ? [{ ...ref, ...callRecord(call) }] : [];
      }),
    }),
  ),
};
