/*
 * Answers requests about calls: starting, joining, leaving, moderating and passing signals between
 * two people. A handler finds the call, checks its state and the person's rights, and leaves the
 * change to the functions under live/calls. Three wrappers hold the shared steps: callRequest
 * replies, callNotice stays silent and moderation compares the ranks of two people. Replies that
 * let a device into a call combine its media access with the current rights.
 */
import {
  canModerate,
  mayActOn,
  mayAskToUnmute,
  type CallRightsContext,
} from '@/calls/group/people/ranks';
import type { CallMedia } from '@/calls/types';

import {
  anyRecord,
  between,
  exactly,
  filledText,
  flag,
  id,
  listOf,
  nullable,
  oneOf,
  record,
  uuid,
  type Fields,
  type Values,
} from '../check';
import { chatFields, sessionRequest, type Session } from './request';
import {
  callInTheWay,
  declineCall,
  endLostCall,
  joinCall,
  leaveCall,
  noteAlive,
  passSignal,
  startCall,
} from '../live/calls/calls';
import { grantMedia } from '../live/calls/media';
import {
  askToUnmute,
  muteParticipant,
  removeParticipant,
  setModerator,
  showToAll,
  turnIntoVideo,
} from '../live/calls/moderation';
import { noteRinging } from '../live/calls/rings';
import { callIn, callRecord, callsOf, canBeJoined, takesPart, type Call } from '../world/calls';
import { memberStatus } from '../world/rights';

/**
 * The most chats one getActiveCalls request may name; the least is 1, so an empty list does not
 * pass.
 */
const MOST_ASKED = 100;

/** Calls have no list of errors: a reply without `error` is a success. */
const failure = (error: string) => ({ error });

const callFor = ({ backend, person }: Session, callId: string) => {
  const call = backend.world.calls.get(callId);
  // Asks for membership in the chat, not in the call, because a person has to find a call before
  // joining it. Outsiders get undefined, the same as for an unknown id.
  return call?.chat.members.has(person.id) ? call : undefined;
};

const callRequest = (act: (call: Call, session: Session) => unknown) =>
  sessionRequest({ callId: filledText }, ({ callId }, session) => {
    const call = callFor(session, callId);
    // An act that returns nothing gives an empty object, which has no error and so means success.
    return call ? (act(call, session) ?? {}) : failure('NOT_FOUND');
  });

/** The same without an answer. */
const callNotice = (note: (call: Call, session: Session) => void) =>
  sessionRequest({ callId: filledText }, ({ callId }, session) => {
    const call = callFor(session, callId);
    // An unknown call is passed over without a word, as the sender expects no answer.
    if (call) note(call, session);
  });

/** Two people talk directly and fall back on the media server, groups always use that. */
const mediaFor = (call: Call, session: Session) => ({
  ...grantMedia(session.backend, call, session),
  ...(call.isDirect ? { mediaMode: 'p2p', iceServers: [] } : { mediaMode: 'sfu' }),
});

/**
 * The moderators are copied into an array because a set would turn into an empty object in JSON.
 */
const rights = ({ caller, moderators, spotlight }: Call) => ({
  callerId: caller,
  moderatorIds: [...moderators],
  spotlightUserId: spotlight,
});

/**
 * Gathers what the rank checks need, afresh for each request, so a change of admins or moderators
 * counts from the next one on. Note that memberIds are the people in the call, not all members of
 * the chat.
 */
const rightsIn = ({ backend: { world } }: Session, call: Call): CallRightsContext => {
  const { chat, caller, moderators, participants } = call;
  const group = chat.type === 'group' ? world.groups.get(chat.id) : undefined;
  // The group's owner is put among the admins here. A direct chat has no group, so its list is
  // empty and rank comes from the call alone.
  return {
    callerId: caller,
    moderatorIds: [...moderators],
    groupAdminIds: group ? [group.owner, ...group.admins] : [],
    memberIds: [...participants.keys()],
  };
};

/**
 * The one who acts comes first, the one acted on second. Both are numbers, so the compiler would
 * not notice a swap.
 */
type Right = (context: CallRightsContext, actor: number, target: number) => boolean;

/** What one participant does to another. */
const moderation = <V extends { userId: number }>(
  fields: Fields<V>,
  may: Right,
  act: (call: Call, fields: Values<V>, session: Session) => void,
) =>
  sessionRequest({ callId: filledText, ...fields }, (wanted, session) => {
    const { callId, userId } = wanted as unknown as { callId: string; userId: number };
    const call = callFor(session, callId);
    // Covers a missing call as well as one in any state but active, so nobody is moderated while a
    // call is still ringing or after it has ended.
    if (call?.state !== 'active') return failure('NOT_FOUND');
    if (!may(rightsIn(session, call), session.person.id, userId)) return failure('FORBIDDEN');
    // Whatever act returns is dropped; once the right is confirmed the reply is a plain success.
    act(call, wanted as unknown as Values<V>, session);
    return {};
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
      // With fewer than two members there is nobody to call, for example in a group with one
      // person left.
      if (!chat || !mayCall || chat.members.size < 2) return failure('FORBIDDEN');
      const running = callIn(backend.world, chat);
      // Someone removed from the running call cannot get back in by starting one in the same chat;
      // callAccept has the same check.
      if (running?.removed.has(person.id)) return failure('FORBIDDEN');
      // Has to come before the search for a call in the way, so that a call ended here is already
      // over when that search looks.
      if (running) endLostCall(backend, running, person.id, wanted.clientCallId);
      const inTheWay = callInTheWay(backend, session, running);
      // Names the other call as well, so the device can tell which one keeps the person busy.
      if (inTheWay) return { ...failure('BUSY'), callId: inTheWay.id };
      const call = startCall(backend, session, chat, wanted);
      const { id: callId, seq, state } = call;
      return { callId, seq, state, ...mediaFor(call, session), ...rights(call) };
    },
  ),

  callAccept: callRequest((call, session) => {
    // The order decides which error is told when several apply: a person already taking part hears
    // ALREADY_ACCEPTED, not BUSY.
    if (call.state === 'ended') return failure('ENDED');
    // Participants are kept by person and not by device, so a second device of the same person is
    // turned away here.
    if (call.participants.has(session.person.id)) return failure('ALREADY_ACCEPTED');
    if (call.removed.has(session.person.id)) return failure('FORBIDDEN');
    if (callInTheWay(session.backend, session, call)) return failure('BUSY');
    joinCall(session.backend, session, call);
    // Built after joining, so the sequence number and rights are those with the new participant
    // included.
    return { seq: call.seq, ...mediaFor(call, session), ...rights(call) };
  }),

  callRinging: callNotice((call, { backend, person }) => noteRinging(backend, call, person.id)),

  callDecline: callRequest((call, { backend, person, connection }) =>
    declineCall(backend, call, person.id, connection),
  ),

  callHangup: callRequest((call, { backend, person, connection }) => {
    // Compares the connection too, so hanging up on a device that is not the one in the call
    // leaves the call alone. The reply is a success either way.
    if (takesPart(call, person.id, connection.uuid)) leaveCall(backend, call, person.id);
  }),

  callHeartbeat: callNotice((call, session) => noteAlive(session.backend, session, call)),

  callState: callRequest((call, session) => {
    // Asking for the state also counts as a sign of life. It comes before the fields are read, so
    // the reply shows what it may have changed.
    noteAlive(session.backend, session, call);
    const { id: callId, state, endReason, seq, participants } = call;
    const members = [...participants.keys()];
    return {
      call: { callId, state, endReason, seq, members, ...rights(call) },
      ...mediaFor(call, session),
    };
  }),

  getActiveCalls: sessionRequest(
    { chats: listOf(record(chatFields), 1, MOST_ASKED) },
    ({ chats }, { backend: { world }, person }) => ({
      calls: chats.flatMap((ref) => {
        // Each chat gives one entry or none. Unknown chats, those the person is not in and those
        // without a joinable call drop out without an error, so three chats asked for may bring
        // back one entry. The chat's reference is part of the entry because positions no longer
        // match.
        const chat = world.findChat(person.id, ref);
        const call = chat?.members.has(person.id) && callIn(world, chat);
        return call && canBeJoined(call) ? [{ ...ref, ...callRecord(call) }] : [];
      }),
    }),
  ),

  callSpotlight: sessionRequest(
    { callId: filledText, userId: nullable(id) },
    ({ callId, userId }, session) => {
      const call = callFor(session, callId);
      if (call?.state !== 'active') return failure('NOT_FOUND');
      // Needs only the actor's rank, as the spotlight is compared with nobody's. That is why this
      // request does not use the moderation wrapper.
      if (!canModerate(rightsIn(session, call), session.person.id)) return failure('FORBIDDEN');
      // Null skips this check and goes on to showToAll as it is; a named person has to be in the
      // call.
      if (userId && !call.participants.has(userId)) return failure('NOT_FOUND');
      showToAll(session.backend, call, userId);
      return {};
    },
  ),

  callMuteParticipant: moderation({ userId: id }, mayActOn, (call, { userId }, session) =>
    muteParticipant(session.backend, call, userId, session.person.id),
  ),

  callAskUnmute: moderation({ userId: id }, mayAskToUnmute, (call, { userId }, session) =>
    askToUnmute(session.backend, call, userId, session.person.id),
  ),

  callRemoveParticipant: moderation({ userId: id }, mayActOn, (call, { userId }, session) =>
    removeParticipant(session.backend, call, userId, session.person.id),
  ),

  callSetModerator: moderation(
    { userId: id, moderator: flag },
    mayActOn,
    (call, { userId, moderator }, { backend }) => setModerator(backend, call, userId, moderator),
  ),

  callSetMedia: sessionRequest(
    { callId: filledText, media: exactly('video') },
    ({ callId }, session) => {
      const call = callFor(session, callId);
      // Taking part is enough, no rank is asked for. Video is the one value accepted, so this
      // request cannot turn a call back to audio.
      if (!call?.participants.has(session.person.id)) return failure('NOT_FOUND');
      turnIntoVideo(session.backend, call);
      return {};
    },
  ),

  callP2pSignal: sessionRequest(
    { callId: filledText, payload: anyRecord },
    ({ callId, payload }, session) => {
      const { backend, person, connection } = session;
      const call = callFor(session, callId);
      // The signal has to come from the device that is in the call; another device of the same
      // person gets NOT_FOUND.
      if (!call || !takesPart(call, person.id, connection.uuid)) return failure('NOT_FOUND');
      // False from passSignal becomes an error, so the sender learns that the other side was not
      // reached.
      return passSignal(backend, call, person.id, payload) ? {} : failure('PEER_UNAVAILABLE');
    },
  ),

  callHistory: sessionRequest({ limit: between(1, 200) }, ({ limit }, { backend, person }) => ({
    entries: callsOf(backend.world, person.id).slice(0, limit),
  })),
};
