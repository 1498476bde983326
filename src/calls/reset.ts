import { request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { cancelCallTimers, dropLeaves } from './leaving';
import { resetP2pOnLogout } from './p2pSignals';
import { forgetRingings } from './rings';

const LONGEST_WAIT_MS = 2000;

/** Leaves the call while there is still a connection. The slice is cleared with the whole store. */
export const resetCallsOnLogout = (): AppThunk<Promise<void>> => async (_, getState) => {
  dropLeaves();
  forgetRingings();
  cancelCallTimers();
  resetP2pOnLogout();
  const { current } = getState().calls;
  if (!current || current.phase === 'ended') return;
  const type = current.phase === 'incoming' ? 'callDecline' : 'callHangup';
  await request(type, { callId: current.callId }, { timeoutMs: LONGEST_WAIT_MS });
};
