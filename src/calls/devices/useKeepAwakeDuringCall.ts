/*
 * Keeps the screen awake under one fixed tag while the call's phase asks for it, and releases the
 * same tag when it no longer does or the component unmounts.
 */
import { useEffect } from 'react';

import { warnBg } from '@/lib/warnBg';
import { keepAwake } from '@/platform/keepAwake';

import type { CallRecord } from '../types';
import { keepScreenAwake } from './rules';

const TAG = 'zelori-call';

export const useKeepAwakeDuringCall = (phase: CallRecord['phase'] | null) => {
  const isOn = keepScreenAwake(phase);
  useEffect(() => {
    if (!isOn) return;
    keepAwake(TAG, true).catch((error) => warnBg('keepAwake.activate', error));
    return () => {
      keepAwake(TAG, false).catch((error) => warnBg('keepAwake.deactivate', error));
    };
  }, [isOn]);
};
