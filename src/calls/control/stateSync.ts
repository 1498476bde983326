/** Keeps the current call as the server sees it, its way into the media server open, and this device in it. */
import { Messenger } from '@/lib/messenger';
import { notice, request, type Outcome } from '@/lib/request';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { heartbeat, mediaRetry, tokenRefresh } from './callTimer';
import { asCallSnapshot, toGrant, toRoute } from './reply';
import { stopP2pSession } from '../p2p/signals';
import { callsActions } from '../slice';
import type { CallGrant } from '../types';

const RETRY_DELAYS_MS = [2000, 4000, 8000];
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
    return isOver || grant !== null;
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
    if (reply.mediaError === true) dispatch(scheduleMediaRetry(callId, 0));
  };

const refreshGrant =
  (callId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    if (!(await dispatch(syncCallState(callId)))) dispatch(scheduleMediaRetry(callId, 0));
  };

const isValid = (grant: CallGrant | null) =>
  grant !== null && (grant.expiresAt === null || grant.expiresAt > Date.now());

/** For a call without media; `attempt` counts from 0, and after the third it stays without. */
export const scheduleMediaRetry =
  (callId: string, attempt: number): AppThunk =>
  (dispatch) => {
    if (attempt >= RETRY_DELAYS_MS.length) return;
    dispatch(mediaRetry.start(callId, RETRY_DELAYS_MS[attempt], retryMedia(callId, attempt)));
  };

const retryMedia =
  (callId: string, attempt: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const grantNow = () => ongoingCall(getState(), callId)?.grant ?? null;
    if (isValid(grantNow()) || (await dispatch(syncCallState(callId)))) return;
    if (!grantNow()) dispatch(scheduleMediaRetry(callId, attempt + 1));
  };
