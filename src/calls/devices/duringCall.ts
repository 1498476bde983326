/** What the phone does by itself during a call. */
import { useEffect } from 'react';
import { AppState } from 'react-native';

import { captureCallDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { keepAwake } from '@/platform/keepAwake';
import { dismissKeyboard, isKeyboardOpen, onKeyboardShown } from '@/platform/typing/keyboard';
import { setInCall } from '@/voice/audioSession';

import type { CallRecord } from '../types';

type Phase = CallRecord['phase'];

/** A call sets up the phone's sound by itself. What else plays or records in the app waits until it is over. */
export const useSoundDuringCall = (isOn: boolean) => {
  useEffect(() => {
    if (!isOn) return;
    void setInCall(true);
    return () => void setInCall(false);
  }, [isOn]);
};

const TAG = 'zelori-call';

export const useKeepAwakeDuringCall = (phase: Phase) => {
  const isOn = phase !== 'ended';
  useEffect(() => {
    if (!isOn) return;
    keepAwake(TAG, true).catch((error) => warnBg('keepAwake.activate', error));
    return () => {
      keepAwake(TAG, false).catch((error) => warnBg('keepAwake.deactivate', error));
    };
  }, [isOn]);
};

/** So long the keyboard may take to go. */
const STUCK_AFTER_MS = 1000;

type Trigger = 'surface' | 'keyboard-shown' | 'app-active';

/** While the call covers the app: a field below it may ask for the keyboard at any time. */
export const useKeyboardDownDuringCall = (phase: Phase, isCovering: boolean) => {
  useEffect(() => {
    if (!isCovering) return;
    let check: ReturnType<typeof setTimeout>;
    const putAway = (trigger: Trigger) => {
      dismissKeyboard();
      clearTimeout(check);
      check = setTimeout(() => {
        if (isKeyboardOpen()) captureCallDiag('warn', 'call.keyboard-stuck', { phase, trigger });
      }, STUCK_AFTER_MS);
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
  }, [isCovering, phase]);
};
