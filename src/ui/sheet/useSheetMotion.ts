import { useEffect, useLayoutEffect, useState } from 'react';
import {
  ReduceMotion,
  useSharedValue,
  withTiming,
  type SharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useReducedMotion } from '@/platform/reducedMotion';

import type { SheetHost, SheetState } from './host';
import { sheetTimings, slowingDown } from './motion';

export interface SheetMotion {
  /** From 0, closed, to 1, open. */
  progress: SharedValue<number>;
  drag: SharedValue<number>;
  height: SharedValue<number>;
  /** The scale that cards and menus grow from. */
  scaleFrom: number;
  morphMs: number;
  /** A sheet opens once its height is known. */
  onMeasured: (height: number) => void;
}

/** Reduced motion has its own, shorter times here, so the library must not skip the animation. */
export const easeOut = (duration: number) => ({
  duration,
  easing: slowingDown,
  reduceMotion: ReduceMotion.Never,
});

export function useSheetMotion(host: SheetHost, { closing, session }: SheetState): SheetMotion {
  const { settle } = host;
  const reducedMotion = useReducedMotion();
  const timings = sheetTimings(reducedMotion);
  const progress = useSharedValue(0);
  const drag = useSharedValue(0);
  const height = useSharedValue(0);
  const [measured, setMeasured] = useState(false);

  useLayoutEffect(() => drag.set(0), [drag, session]);

  useEffect(() => {
    if (closing) {
      progress.set(
        withTiming(0, easeOut(timings.close), (finished) => {
          if (finished) scheduleOnRN(settle, session);
        }),
      );
    } else if (measured) {
      progress.set(withTiming(1, easeOut(timings.open)));
    }
  }, [settle, progress, closing, measured, session, timings.open, timings.close]);

  return {
    progress,
    drag,
    height,
    scaleFrom: reducedMotion ? 1 : 0.8,
    morphMs: timings.morph,
    onMeasured(newHeight) {
      height.set(newHeight);
      setMeasured(true);
    },
  };
}
