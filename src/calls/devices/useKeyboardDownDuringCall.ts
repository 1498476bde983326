/*
 * Keeps the keyboard closed while keepKeyboardDown holds: it is dismissed at the start, when it
 * appears and when the app becomes active again. Each dismissal starts a check that reports a
 * keyboard still open a second later.
 */
import { useEffect } from 'react';
import { AppState } from 'react-native';

import { captureCallDiag } from '@/lib/clientLog';
import { dismissKeyboard, isKeyboardOpen, onKeyboardShown } from '@/platform/typing/keyboard';

import type { CallRecord } from '../types';
import { keepKeyboardDown } from './rules';

export const KEYBOARD_STUCK_CHECK_MS = 1000;

type Trigger = 'surface' | 'keyboard-shown' | 'app-active';

/** A field below the call may ask for the keyboard at any time. */
export const useKeyboardDownDuringCall = (
  phase: CallRecord['phase'] | null,
  surfaceShown: boolean,
  minimized: boolean,
) => {
  const isOn = keepKeyboardDown(phase, surfaceShown, minimized);
  useEffect(() => {
    if (!isOn) return;
    let check: ReturnType<typeof setTimeout>;
    const putAway = (trigger: Trigger) => {
      dismissKeyboard();
      // One check serves a burst of triggers: a new dismissal starts the second anew, so the
      // report names the last trigger. On the first run there is no timer yet, which clearTimeout
      // accepts.
      clearTimeout(check);
      check = setTimeout(() => {
        if (isKeyboardOpen()) captureCallDiag('warn', 'call.keyboard-stuck', { phase, trigger });
      }, KEYBOARD_STUCK_CHECK_MS);
    };

    putAway('surface');
    const stopWatching = onKeyboardShown(() => putAway('keyboard-shown'));
    const appState = AppState.addEventListener('change', (state) => {
      if (state === 'active') putAway('app-active');
    });
    return () => {
      clearTimeout(check);
      stopWatching();
      appState.remove();
    };
  }, [isOn, phase]);
};
