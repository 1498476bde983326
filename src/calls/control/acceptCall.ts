/*
 * Answers a ringing call and settles what becomes of the ring. Presses for one call share a
 * promise through answerOnce; sendAnswer then stops the ring's timer, waits for or gives up a call
 * being placed, and asks the server. A success reaches the store through letInBy and starts the
 * media through takeMediaFrom, while an error lets keepOrEndRing rearm the ring or remove it.
 * unheardAnswers links the attempts: a lost reply adds the call, and a later ALREADY_ACCEPTED for
 * it leads to lookUpAnswer.
 */
import { asNumber } from '@/lib/readers';
import { request } from '@/lib/request';
import { load } from '@/store/load';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { ringExpiry } from './callTimer';
import { callsActions } from '../slice';
import { declineCall, hangupCall } from './leaving';
import { errorOf, letInBy } from './reply';
import { armRingExpiry } from './rings';
import { syncCallState, takeMediaFrom } from './stateSync';
import { answerOnce, callBeingPlaced, isSameChat, unheardAnswers } from './unconfirmed';

export interface Answered {
  /** Null when the call is on. */
  error: string | null;
}

/** Never fails. */
export const acceptCall =
  (callId: string): AppThunk<Promise<Answered>> =>
  (dispatch) =>
    answerOnce(callId, async () => (await dispatch(sendAnswer(callId))) ?? { error: 'ENDED' });

const sendAnswer =
  (callId: string): AppThunk<Promise<Answered>> =>
  async (dispatch, getState) => {
    // Taken before the first wait, so that every later check compares with the session in which
    // the user pressed.
    const stillSame = sessionMark(getState);
    ringExpiry.cancel(callId);
    const placing = callBeingPlaced();
    const ring = ongoingCall(getState(), callId);
    // A call being placed to another chat is given up without waiting for it.
    if (placing && ring && !isSameChat(placing.chat, ring)) placing.isGivenUp = true;
    else if (placing) {
      // It may be the same call.
      await placing.placed;
      const phase = ongoingCall(getState(), callId)?.phase;
      // The wait may have settled it: an active call counts as answered, with no callAccept sent.
      if (phase !== 'incoming') return { error: phase === 'active' ? null : 'ENDED' };
    }
    const asked = request('callAccept', { callId });
    void dispatch(load(asked, (answer) => letInBy(callId, answer)));
    const reply = await asked;
    const { fields } = reply;
    // A success without a number is no success here, as letInBy has put nothing in the store for
    // it either.
    const error = errorOf(reply) ?? (asNumber(fields.seq) === undefined ? 'UNAVAILABLE' : null);
    if (error === 'TRANSPORT') {
      if (!stillSame()) return { error };
      unheardAnswers.add(callId);
      // The other side may be waiting in the call already.
      void dispatch(syncCallState(callId));
    } else if (error === 'ALREADY_ACCEPTED' && unheardAnswers.has(callId)) {
      return (await dispatch(lookUpAnswer(callId))) ?? { error };
    }
    if (error) {
      dispatch(keepOrEndRing(callId, error));
      return { error };
    }

    unheardAnswers.delete(callId);
    const { current } = getState().calls;
    // The server has let this device in, but the call is no longer current here. After a change of
    // session only the bare request goes out, as hangupCall would queue its retries under the new
    // session.
    if (!stillSame()) void request('callHangup', { callId });
    else if (current?.callId !== callId) void dispatch(hangupCall(callId));
    if (!stillSame() || current?.callId !== callId) return { error: 'ENDED' };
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
      unheardAnswers.delete(callId);
      return { error: null };
    }
    // Only a state that the server has told proves that somebody else answered; without one the
    // ring is kept.
    const error = isKnown ? 'ALREADY_ACCEPTED' : 'UNAVAILABLE';
    dispatch(keepOrEndRing(callId, error));
    return { error };
  };

/** The other side may be waiting in the call for somebody who thinks that it only rings. */
const endUnheardRing =
  (callId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(syncCallState(callId));
    // The id is still in unheardAnswers, so declineCall also sends a hangup, in case the server
    // counts this device as in the call.
    if (ongoingCall(getState(), callId)?.phase === 'incoming') void dispatch(declineCall(callId));
  };

/** What a refused answer means for the ring. */
const keepOrEndRing =
  (callId: string, error: string | null): AppThunk =>
  (dispatch, getState) => {
    const { current } = getState().calls;
    if (current?.callId !== callId || current.phase !== 'incoming') return;
    if (error === 'TRANSPORT' || error === 'UNAVAILABLE') {
      if (current.ringExpiresAt === null) return;
      const end = unheardAnswers.has(callId) ? endUnheardRing(callId) : undefined;
      return void dispatch(armRingExpiry(callId, current.ringExpiresAt, end));
    }
    // All codes that get this far take the call off the screen; these differ in what is remembered
    // of it. Any other code, such as a refusal for lack of rights, only does the former.
    if (error === 'ENDED') dispatch(callsActions.tombstone({ callId }));
    if (error === 'ALREADY_ACCEPTED' || error === 'BUSY') {
      dispatch(callsActions.ringDismissed({ callId }));
    }
    dispatch(callsActions.left({ callId }));
  };
