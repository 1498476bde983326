import type { UnknownAction } from '@reduxjs/toolkit';

import type { AppThunk } from '@/store/types';

import { ongoingCall } from '../callRecord';

/** A timer with a longer delay would fire at once. */
const LONGEST_MS = 2 ** 31 - 1;

/**
 * A kind of timer, of which there is one, as there is one call at a time. It acts only while its call goes
 * on, so a late reply about an old call can't take the timer from the present one.
 */
const callTimer = () => {
  let served: string | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Only for this call, or whichever it serves. */
  const cancel = (callId = served) => {
    if (callId !== served) return;
    clearTimeout(timer);
    served = null;
  };

  const start =
    (callId: string, delayMs: number, then: AppThunk<unknown> | UnknownAction): AppThunk =>
    (dispatch, getState) => {
      if (!ongoingCall(getState(), callId)) return;
      cancel();
      served = callId;
      timer = setTimeout(
        () => {
          served = null;
          if (ongoingCall(getState(), callId)) dispatch(then);
        },
        Math.min(Math.max(0, delayMs), LONGEST_MS),
      );
    };

  return { start, cancel, serves: (callId: string) => served === callId };
};

export const mediaRetry = callTimer();
export const tokenRefresh = callTimer();
export const heartbeat = callTimer();
export const ringExpiry = callTimer();

/** Of this call, or of whichever there is. */
export const cancelCallTimers = (callId?: string) => {
  for (const { cancel } of [mediaRetry, tokenRefresh, heartbeat, ringExpiry]) cancel(callId);
};
