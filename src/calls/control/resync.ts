import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';
import { loadNewestActiveCalls } from './chatCalls';
import { resendLeaves } from './leaving';
import { scheduleMediaRetry, syncCallState } from './stateSync';

/** Catches up with what happened to calls while the client was offline. */
export const resyncCallsOnReconnect = (): AppThunk => (dispatch, getState) => {
  dispatch(loadNewestActiveCalls());
  void dispatch(resendLeaves());
  const { current } = getState().calls;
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
