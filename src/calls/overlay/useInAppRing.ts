import { useEffect, useState } from 'react';

import { isVoipRingReady } from '@/platform/calls/callScreen';

import type { CallRecord } from '../types';

/** So long the phone's own call screen has to take a ring before the app rings by itself. */
export const RING_SURFACE_GRACE_MS = 3000;

/** Whether an incoming call rings in the app, and not on the phone's own call screen alone. */
export const useInAppRing = ({ phase, systemRing }: CallRecord) => {
  const isRinging = phase === 'incoming';
  const [graceElapsed, setGraceElapsed] = useState(false);
  const [sawSystemRing, setSawSystemRing] = useState(false);
  if (isRinging && systemRing && !sawSystemRing) setSawSystemRing(true);

  useEffect(() => {
    if (!isRinging) return undefined;
    const timer = setTimeout(() => setGraceElapsed(true), RING_SURFACE_GRACE_MS);
    return () => clearTimeout(timer);
  }, [isRinging]);

  const isAwaited = isVoipRingReady() && !sawSystemRing && !graceElapsed;
  return isRinging && !systemRing && !isAwaited;
};
