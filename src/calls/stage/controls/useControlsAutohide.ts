import { useCallback, useEffect, useState } from 'react';

import { useScreenReader } from '@/platform/screenReader';
import { useAppSelector } from '@/store/hooks';
import { useActionSheetOpen } from '@/ui/sheet';

import { selectCallView } from '../../selectors';

export const CONTROLS_AUTOHIDE_MS = 3000;
export const CONTROLS_FADE_MS = 180;
/** Hidden controls lie this much lower. */
export const CONTROLS_HIDE_SHIFT_PX = 16;

/** Begins anew with every touch, so that a touch draws nothing while the controls are shown. */
const createCountdown = (onEnd: () => void) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => {
    clearTimeout(timer);
    timer = undefined;
  };
  const start = () => {
    stop();
    timer = setTimeout(onEnd, CONTROLS_AUTOHIDE_MS);
  };
  return { start, stop };
};

interface Options {
  enabled: boolean;
  callId: string;
}

/** Controls that nobody uses leave the picture free. Whoever touches the call calls `reveal`. */
export function useControlsAutohide({ enabled, callId }: Options) {
  const isPanelOpen = useAppSelector((state) => selectCallView(state).participantPanelOpen);
  const isSheetOpen = useActionSheetOpen();
  const isReadAloud = useScreenReader();
  const isArmed = enabled && !isPanelOpen && !isSheetOpen && !isReadAloud;

  const [isHidden, setHidden] = useState(false);
  const [countdown] = useState(() => createCountdown(() => setHidden(true)));
  useEffect(() => {
    if (!isArmed) return;
    countdown.start();
    return () => {
      countdown.stop();
      setHidden(false);
    };
  }, [isArmed, callId, countdown]);

  const reveal = useCallback(() => {
    setHidden(false);
    if (isArmed) countdown.start();
  }, [isArmed, countdown]);
  return { hidden: isHidden && isArmed, reveal };
}
