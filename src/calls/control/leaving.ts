import { request } from '@/lib/request';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { cancelCallTimers } from './callTimer';
import { answerUnderWay, callBeingPlaced, unheardAnswers } from './unconfirmed';
import { stopP2pSession } from '../p2p/signals';
import { callsActions } from '../slice';

type LeaveType = 'callHangup' | 'callDecline';

interface Leave {
  type: LeaveType;
  /** Nobody tells the server for a user who has logged out. */
  stillSame: () => boolean;
}

const RETRY_DELAYS_MS = [2000, 5000, 15_000, 30_000, 60_000];

/** What the server hasn't applied yet, by call, oldest first. */
const unsent = new Map<string, Leave>();
let retryTimer: ReturnType<typeof setTimeout> | null = null;
let retries = 0;

/** Without a word to the server, which knows when a moderator has taken the user out. */
export const removedFromCall =
  (callId: string): AppThunk =>
  (dispatch) => {
    cancelCallTimers(callId);
    stopP2pSession(callId);
    dispatch(callsActions.ringDismissed({ callId }));
    dispatch(callsActions.left({ callId }));
  };

/** The call goes from the screen at once; the server is told until it has taken note. */
export const leaveCall =
  (callId: string, type: LeaveType): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    dispatch(removedFromCall(callId));
    const { ok, refused, code } = await request(type, { callId });
    // Back in the call meanwhile, the user would be thrown out by another try.
    if (!stillSame() || getState().calls.current?.callId === callId) return;
    const isApplied = (ok || refused) && code !== 'UNAVAILABLE';
    if (!isApplied) {
      unsent.set(callId, { type, stillSame });
      dispatch(scheduleLeaveRetry());
      return;
    }
    forgetLeave(callId);
    if (type === 'callDecline') await dispatch(leaveUnheard(callId));
  };

/** Who refuses after all, with an answer on its way, may be in the call already, where there is nothing to refuse. */
const leaveUnheard =
  (callId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await answerUnderWay(callId);
    const isBack = getState().calls.current?.callId === callId;
    if (unheardAnswers.delete(callId) && !isBack) await dispatch(hangupCall(callId));
  };

export const hangupCall = (callId: string) => leaveCall(callId, 'callHangup');
export const declineCall = (callId: string) => leaveCall(callId, 'callDecline');

export const forgetLeave = (callId: string) => {
  unsent.delete(callId);
  if (!unsent.size) cancelLeaveRetry();
};

/** After the last retry, only the next connection sends them again. */
const scheduleLeaveRetry = (): AppThunk => (dispatch) => {
  if (retryTimer || !unsent.size || retries >= RETRY_DELAYS_MS.length) return;
  retryTimer = setTimeout(() => {
    retryTimer = null;
    void dispatch(resendLeaves());
  }, RETRY_DELAYS_MS[retries++]);
};

const cancelLeaveRetry = () => {
  if (retryTimer) clearTimeout(retryTimer);
  retryTimer = null;
  retries = 0;
};

export const resendLeaves = (): AppThunk<Promise<void>> => async (dispatch) => {
  const placing = callBeingPlaced();
  // It may lead back into one of these calls.
  if (placing) await placing.placed;
  const leaves = [...unsent];
  unsent.clear();
  for (const [callId, { type, stillSame }] of leaves) {
    if (stillSame()) void dispatch(leaveCall(callId, type));
  }
};

export const dropLeaves = () => {
  unsent.clear();
  cancelLeaveRetry();
};
