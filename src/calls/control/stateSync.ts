/** Keeps the current call as the server sees it, its way into the media server open, and this device in it. */
import { Messenger } from '@/lib/messenger';
import { notice, request, type Outcome } from '@/lib/request';
import { randomUuid } from '@/platform/randomUuid';
import { load } from '@/store/load';
import type { AppThunk, RootState } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { heartbeat, mediaRetry, tokenRefresh } from './callTimer';
import { hangupCall, removedFromCall } from './leaving';
import { asCallSnapshot, letInBy, toEntry, toGrant, toRoute } from './reply';
import { stopP2pSession } from '../p2p/signals';
import { callsActions } from '../slice';
import type { CallGrant, CallSnapshot } from '../types';

const RETRY_MS = 2000;
const RAREST_RETRY_MS = 30_000;
const REFRESH_LEAD_MS = 60_000;
const REFRESH_FLOOR_MS = 5000;
const BEAT_EVERY_MS = 25_000;

const beat =
  (callId: string): AppThunk =>
  (dispatch, getState) => {
    if (ongoingCall(getState(), callId)?.phase === 'active' && Messenger.isConnected()) {
      notice('callHeartbeat', { callId });
    }
    dispatch(heartbeat.start(callId, BEAT_EVERY_MS, beat(callId)));
  };

/** The server takes a device that falls silent out of its call. */
const armCallHeartbeat =
  (callId: string): AppThunk =>
  (dispatch) => {
    if (!heartbeat.serves(callId)) dispatch(beat(callId));
  };

const toldBy = ({ errors, fields }: Outcome, ownUserId: number | null) => {
  const snapshot = asCallSnapshot(fields.call);
  if (errors.length || !snapshot) return [];
  const { callId, seq, callerId, moderatorIds, spotlightUserId } = snapshot;
  const rights = { callerId, moderatorIds, spotlightUserId };
  return [
    callsActions.stateSynced({ snapshot, grant: toGrant(fields), ownUserId, ...toRoute(fields) }),
    callsActions.rightsSynced({ callId, seq, ...rights }),
  ];
};

/** Tells whether nothing is left to ask for: the call has a grant, or it is over. */
export const syncCallState =
  (callId: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const asked = request('callState', { callId });
    void dispatch(load(asked, (reply) => toldBy(reply, getState().auth.userId)));
    const { code, errors, fields } = await asked;

    if (code === 'NOT_FOUND') {
      if (!ongoingCall(getState(), callId)) return true;
      const seq = Number.MAX_SAFE_INTEGER;
      dispatch(callsActions.ended({ callId, seq, reason: 'completed' }));
      stopP2pSession(callId);
      return true;
    }

    const snapshot = asCallSnapshot(fields.call);
    if (errors.length || !snapshot) return false;
    const grant = toGrant(fields);
    dispatch(armTokenRefresh(callId, grant));
    if (ongoingCall(getState(), callId)?.phase === 'active') dispatch(armCallHeartbeat(callId));
    const isOver = snapshot.state === 'ended';
    if (isOver) stopP2pSession(callId);
    if (isOver || grant) return true;
    return isSentOut(getState(), snapshot) && !!(await dispatch(comeBack(callId)));
  };

/** Unless a newer answer has let them in again. */
const isSentOut = (state: RootState, { callId, state: phase, seq, members }: CallSnapshot) => {
  const call = ongoingCall(state, callId);
  const { userId } = state.auth;
  if (!call || call.phase === 'incoming' || phase !== 'active' || userId === null) return false;
  return seq >= call.letInSeq && !members.includes(userId);
};

/**
 * The server has this user in the call no longer: somebody has sent them out, or their device was taken for lost.
 * A group lets only the latter in again. Tells whether that is decided.
 */
const comeBack =
  (callId: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const call = ongoingCall(getState(), callId);
    if (call?.chatType === 'group') {
      const { chatId, chatType, ownMedia } = call;
      const media = ownMedia.camOn ? 'video' : 'audio';
      const clientCallId = randomUuid();
      const asked = request('callStart', { chatId, chatType, media, clientCallId });
      const isThis = (reply: Outcome) => reply.fields.callId === callId;
      void dispatch(load(asked, (reply) => (isThis(reply) ? letInBy(callId, reply) : [])));
      const reply = await asked;
      const entry = toEntry(reply);
      if (entry.error === 'TRANSPORT' || entry.error === 'UNAVAILABLE') return false;
      if (entry.error === null && entry.callId === callId) {
        dispatch(takeMediaFrom(callId, reply.fields));
        return true;
      }
      // The call is over, and nobody wanted another one.
      if (entry.error === null) void dispatch(hangupCall(entry.callId));
    }
    dispatch(removedFromCall(callId));
    return true;
  };

/** Asks for a new grant shortly before this one ends. */
export const armTokenRefresh =
  (callId: string, grant: CallGrant | null): AppThunk =>
  (dispatch) => {
    if (!grant || grant.expiresAt === null) return;
    const delay = Math.max(REFRESH_FLOOR_MS, grant.expiresAt - Date.now() - REFRESH_LEAD_MS);
    dispatch(tokenRefresh.start(callId, delay, refreshGrant(callId)));
  };

/** What follows from the reply that lets this device into a call. */
export const takeMediaFrom =
  (callId: string, reply: Readonly<Record<string, unknown>>): AppThunk =>
  (dispatch) => {
    dispatch(armTokenRefresh(callId, toGrant(reply)));
    dispatch(armCallHeartbeat(callId));
    if (!toGrant(reply)) dispatch(scheduleMediaRetry(callId, 0));
  };

const refreshGrant =
  (callId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    if (!(await dispatch(syncCallState(callId)))) dispatch(scheduleMediaRetry(callId, 0));
  };

const isLasting = (grant: CallGrant | null) =>
  grant !== null && (grant.expiresAt === null || grant.expiresAt > Date.now() + REFRESH_LEAD_MS);

/** For a call without media; `attempt` counts from 0. */
export const scheduleMediaRetry = (callId: string, attempt: number) =>
  mediaRetry.start(
    callId,
    Math.min(RETRY_MS * 2 ** attempt, RAREST_RETRY_MS),
    askForMedia(callId, attempt + 1),
  );

/** Until the call has a grant that lasts. */
export const askForMedia =
  (callId: string, attempt = 0): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (isLasting(ongoingCall(getState(), callId)?.grant ?? null)) return;
    if (!(await dispatch(syncCallState(callId)))) dispatch(scheduleMediaRetry(callId, attempt));
  };
