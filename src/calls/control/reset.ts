import { request } from '@/lib/request';
import { withTimeout } from '@/lib/withTimeout';
import type { AppThunk } from '@/store/types';

import { cancelCallTimers } from './callTimer';
import { dropLeaves } from './leaving';
import { answerUnderWay, callBeingPlaced, unheardAnswers } from './unconfirmed';
import { resetP2pOnLogout } from '../p2p/signals';
import { callsActions } from '../slice';

const LONGEST_WAIT_MS = 2000;

/** Leaves the call while there is still a connection. */
export const resetCallsOnLogout = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  // The other side's phone rings already, and until the answer comes nobody knows how to end that.
  const placing = callBeingPlaced();
  if (placing) await withTimeout(placing.placed, LONGEST_WAIT_MS).catch(() => undefined);
  const { current } = getState().calls;
  const isRing = current?.phase === 'incoming';
  const isInCall =
    !isRing || !!answerUnderWay(current.callId) || unheardAnswers.has(current.callId);
  dropLeaves();
  cancelCallTimers();
  resetP2pOnLogout();
  if (!current) return;
  // The rest of the logout takes its time, and nobody may be heard or seen during it.
  dispatch(callsActions.left(current));
  if (current.phase === 'ended') return;
  const tell = (type: 'callDecline' | 'callHangup') =>
    request(type, { callId: current.callId }, { timeoutMs: LONGEST_WAIT_MS });
  await Promise.all([isRing && tell('callDecline'), isInCall && tell('callHangup')]);
};
