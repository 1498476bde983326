import { request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { forgetAnswers, isAnswering } from './acceptCall';
import { cancelCallTimers, dropLeaves } from './leaving';
import { forgetRingings } from './rings';
import { forgetDials } from './startCall';
import { resetP2pOnLogout } from '../p2p/signals';

const LONGEST_WAIT_MS = 2000;

/** Leaves the call while there is still a connection. The slice is cleared with the whole store. */
export const resetCallsOnLogout = (): AppThunk<Promise<void>> => async (_, getState) => {
  const { current } = getState().calls;
  const isRing = current?.phase === 'incoming' && !isAnswering(current.callId);
  dropLeaves();
  forgetDials();
  forgetAnswers();
  forgetRingings();
  cancelCallTimers();
  resetP2pOnLogout();
  if (!current || current.phase === 'ended') return;
  const type = isRing ? 'callDecline' : 'callHangup';
  await request(type, { callId: current.callId }, { timeoutMs: LONGEST_WAIT_MS });
};
