import { useEffect, useState } from 'react';

import { RING_SURFACE_GRACE_MS, showInAppRing } from './ringRule';
import { isVoipRingReady } from '../system/systemCalls';
import type { CallRecord } from '../types';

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

  const voipRingExpected = isVoipRingReady();
  return isRinging && showInAppRing({ systemRing, sawSystemRing, voipRingExpected, graceElapsed });
};
