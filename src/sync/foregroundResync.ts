import { AppState } from 'react-native';

import { selectCallOnScreen } from '@/calls/selectors';
import { config } from '@/lib/config';
import { bootstrap } from '@/session/bootstrap';
import type { AuthPhase } from '@/session/slice';
import type { AppStore } from '@/store/types';

import { resumeForeground } from './catchUp/resumeForeground';
import { markResume } from './resumeLatency';

/** The stored session couldn't be read when the app started. */
const shouldRetrySessionRestore = (phase: AuthPhase) => phase === 'unknown';

/** A negative time means that the clock was put back; then it may have been long. */
const shouldResumeForeground = (awayMs: number, thresholdMs: number, hasToken: boolean) =>
  hasToken && (awayMs < 0 || awayMs >= thresholdMs);

let leftAt: number | null = null;

/** For a call that comes while there is no screen. Waits until it is known who is signed in. */
export const restoreUnseen = ({ getState, dispatch, subscribe }: AppStore) =>
  new Promise<void>((resolve) => {
    const isKnown = () => getState().auth.phase !== 'unknown';
    if (isKnown()) return resolve();
    const stop = subscribe(() => {
      if (!isKnown()) return;
      resolve();
      // Until it is over, the connection is kept; a new one would hold up the answer that opens the app.
      if (selectCallOnScreen(getState())) return;
      leftAt = Date.now();
      stop();
    });
    void dispatch(bootstrap());
  });

/** Brings the app up to date when the user comes back to it. Returns how to stop that. */
export const attachForegroundResync = ({ getState, dispatch }: AppStore) => {
  const comeBack = () => {
    const now = Date.now();
    const awayMs = leftAt === null ? 0 : now - leftAt;
    leftAt = null;
    const { phase, jwt } = getState().auth;
    if (shouldRetrySessionRestore(phase)) {
      void dispatch(bootstrap());
    } else if (shouldResumeForeground(awayMs, config.foregroundResyncThresholdMs, !!jwt)) {
      markResume(now);
      void dispatch(resumeForeground());
    }
  };
  const listener = AppState.addEventListener('change', (state) => {
    if (state === 'background') leftAt = Date.now();
    else if (state === 'active') comeBack();
  });
  return () => listener.remove();
};
