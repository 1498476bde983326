import { useEffectEvent, useLayoutEffect } from 'react';

import { createListeners } from '@/lib/listeners';
import { onHardwareBack } from '@/platform/hardwareBack';

/** Counts what shows at the moment: one call's may come before the last one's has gone. */
const createPresence = () => {
  const { subscribe, tell } = createListeners();
  let count = 0;
  const change = (by: number) => {
    count += by;
    tell();
  };
  return {
    subscribe,
    get: () => count > 0,
    /** Returns how to leave. */
    enter() {
      change(1);
      return () => change(-1);
    },
  };
};

/** Whether a call, or the screen before joining one, covers everything but the menus. */
export const callCover = createPresence();

/** Whether a minimised call lies at the top of the screen. */
export const callBar = createPresence();

/** Where it lies, from the system's own bar downwards. */
export const BAR_TOP = 4;
export const BAR_HEIGHT = 40;

/**
 * While it covers the screen, nothing below gets a press of the back key. Before all other effects: what comes
 * with the call and wants the key is asked first.
 */
export const useCoversScreen = (isCovering: boolean, onBack?: () => void) => {
  const goBack = useEffectEvent(() => onBack?.());
  useLayoutEffect(() => {
    if (!isCovering) return undefined;
    const leave = callCover.enter();
    const stop = onHardwareBack(() => goBack());
    return () => {
      leave();
      stop();
    };
  }, [isCovering]);
};
