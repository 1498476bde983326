import { asNumber } from '@/lib/readers';
import { request } from '@/lib/request';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { callsActions } from '../slice';
import { hangupCall } from './leaving';
import { takeMediaFrom } from './mediaReply';
import { errorOf, toGrant, toRights, toRoute } from './reply';
import { armRingExpiry, cancelRingExpiry } from './rings';
import { syncCallState } from './stateSync';

export interface Answered {
  /** Null when the call is on. */
  error: string | null;
}

/** Answers under way: a second press shares the first one's. */
const underWay = new Map<string, Promise<Answered>>();
/** Calls that this device has answered without hearing whether the server knows. */
const unheard = new Set<string>();

export const isAnswering = (callId: string) => underWay.has(callId);

export const forgetAnswers = () => {
  underWay.clear();
  unheard.clear();
};

/** Never fails. */
export const acceptCall =
  (callId: string): AppThunk<Promise<Answered>> =>
  (dispatch) => {
    const earlier = underWay.get(callId);
    if (earlier) return earlier;
    const answer = (dispatch(sendAnswer(callId)) ?? Promise.resolve({ error: 'ENDED' })).finally(
      () => {
        if (underWay.get(callId) === answer) underWay.delete(callId);
      },
    );
    underWay.set(callId, answer);
    return answer;
  };

const sendAnswer =
  (callId: string): AppThunk<Promise<Answered>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    cancelRingExpiry(callId);
    const reply = await request('callAccept', { callId });
    const { fields } = reply;
    const seq = asNumber(fields.seq);
    const error = errorOf(reply) ?? (seq === undefined ? 'UNAVAILABLE' : null);
    if (error === 'TRANSPORT') {
      if (stillSame()) unheard.add(callId);
    } else if (error === 'ALREADY_ACCEPTED' && unheard.has(callId)) {
      return (await dispatch(lookUpAnswer(callId))) ?? { error };
    }
    if (error || seq === undefined) {
      dispatch(keepOrEndRing(callId, error));
      return { error };
    }

    unheard.delete(callId);
    const { current } = getState().calls;
    if (!stillSame()) void request('callHangup', { callId });
    else if (current?.callId !== callId) void dispatch(hangupCall(callId));
    if (!stillSame() || current?.callId !== callId) return { error: 'ENDED' };
    dispatch(
      callsActions.acceptGranted({ callId, seq, grant: toGrant(fields), ...toRoute(fields) }),
    );
    dispatch(callsActions.rightsSynced({ callId, ...toRights(fields) }));
    dispatch(takeMediaFrom(callId, fields));
    return { error: null };
  };

/** It may have been this device that answered: then the server lets it in. */
const lookUpAnswer =
  (callId: string): AppThunk<Promise<Answered>> =>
  async (dispatch, getState) => {
    const isKnown = await dispatch(syncCallState(callId));
    const { current } = getState().calls;
    if (current?.callId === callId && current.phase === 'active') {
      unheard.delete(callId);
      return { error: null };
    }
    const error = isKnown ? 'ALREADY_ACCEPTED' : 'UNAVAILABLE';
    dispatch(keepOrEndRing(callId, error));
    return { error };
  };

/** What a refused answer means for the ring. */
const keepOrEndRing =
  (callId: string, error: string | null): AppThunk =>
  (dispatch, getState) => {
    const { current } = getState().calls;
    if (current?.callId !== callId || current.phase !== 'incoming') return;
    if (error === 'TRANSPORT' || error === 'UNAVAILABLE') {
      if (current.ringExpiresAt !== null) dispatch(armRingExpiry(callId, current.ringExpiresAt));
      return;
    }
    if (error === 'ENDED') dispatch(callsActions.tombstone({ callId }));
    if (error === 'ALREADY_ACCEPTED' || error === 'BUSY') {
      dispatch(callsActions.ringDismissed({ callId }));
    }
    dispatch(callsActions.left({ callId }));
  };
