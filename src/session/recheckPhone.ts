import { Messenger } from '@/lib/messenger';
import { request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { connectAuthenticated } from './connect';
import { notePhoneGateVerdict } from './phoneGate';
import { NO_SESSION } from './signInTexts';
import { authActions } from './slice';

const PROBE_TIMEOUT_MS = 5000;

export type GateVerdict = 'open' | 'denied' | 'unknown';

/** Connects anew and asks for something that only people with a confirmed phone are given. */
export const recheckPhone = (): AppThunk<Promise<GateVerdict>> => async (dispatch, getState) => {
  const { jwt } = getState().auth;
  if (!jwt) {
    dispatch(authActions.setError(NO_SESSION));
    return 'unknown';
  }
  dispatch(authActions.setError(''));

  await dispatch(connectAuthenticated(jwt));
  const reply = await request('getChats', { chats: [] }, { timeoutMs: PROBE_TIMEOUT_MS });
  dispatch(notePhoneGateVerdict(reply.raw));
  if (getState().auth.phase !== 'phoneRequired') return 'open';
  // Whatever closed the gate again meanwhile has taken the token away.
  return Messenger.getToken() ? 'unknown' : 'denied';
};
