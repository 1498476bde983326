import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { loadActiveCalls } from './chatCalls';
import { resendLeaves } from './leaving';
import { scheduleMediaRetry, syncCallState } from './stateSync';

const CHATS_ASKED = 100;

/** Catches up with what happened to calls while the client was offline. */
export const resyncCallsOnReconnect = (): AppThunk => (dispatch, getState) => {
  const { chats, calls } = getState();
  const newest = chats.items.toArray(CHATS_ASKED);
  void dispatch(loadActiveCalls(newest.map(({ id, type }) => ({ chatId: id, chatType: type }))));
  dispatch(resendLeaves());
  const { current } = calls;
  if (current && current.phase !== 'ended') void dispatch(resyncCall(current.callId));
};

/** It may have ended meanwhile. */
const resyncCall = needed((callId: string) => async (dispatch, getState) => {
  if (await dispatch(syncCallState(callId))) return true;
  const call = ongoingCall(getState(), callId);
  // A ring gets its grant when it is answered.
  if (!call || call.phase === 'incoming') return true;
  if (!call.grant) dispatch(scheduleMediaRetry(callId, 0));
  return !call.grant;
});
