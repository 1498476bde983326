import { useEffectEvent, useLayoutEffect } from 'react';

import { createListeners } from '@/lib/listeners';
import { onHardwareBack } from '@/platform/hardwareBack';

const { subscribe, tell } = createListeners();
let covers = 0;

const change = (by: number) => {
  covers += by;
  tell();
};

/** Whether a call, or the screen before joining one, covers everything but the menus. */
export const callCover = { subscribe, get: () => covers > 0 };

/**
 * While it covers the screen, nothing below gets a press of the back key. Before all other effects: what comes
 * with the call and wants the key is asked first.
 */
export const useCoversScreen = (isCovering: boolean, onBack?: () => void) => {
  const goBack = useEffectEvent(() => onBack?.());
  useLayoutEffect(() => {
    if (!isCovering) return undefined;
    change(1);
    const stop = onHardwareBack(() => goBack());
    return () => {
      change(-1);
      stop();
    };
  }, [isCovering]);
};
