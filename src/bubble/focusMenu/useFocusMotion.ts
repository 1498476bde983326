/*
 * Holds three progress values at 0 until isReady, then runs each to 1 over its own time. Nothing
 * here takes them back to 0, so a second opening needs a fresh mount.
 */
import { useEffect } from 'react';
import { useSharedValue, withTiming } from 'react-native-reanimated';

import { easeOut } from '@/ui/sheet/useSheetMotion';

const BACKDROP_MS = 180;
const FLIGHT_MS = 240;
const SURFACE_MS = 160;

/** The three parts of the opening, each from 0 to 1, beginning together when the menu is ready. */
export function useFocusMotion(isReady: boolean, isReduced: boolean) {
  const backdrop = useSharedValue(0);
  const flight = useSharedValue(0);
  const surface = useSharedValue(0);

  useEffect(() => {
    if (!isReady) return;
    const parts = [
      [backdrop, BACKDROP_MS],
      [flight, FLIGHT_MS],
      [surface, SURFACE_MS],
    ] as const;
    for (const [progress, duration] of parts) {
      // With reduced motion the value jumps to its end, so whatever depends on it still reaches
      // its final state.
      progress.set(isReduced ? 1 : withTiming(1, easeOut(duration)));
    }
  }, [isReady, isReduced, backdrop, flight, surface]);

  return { backdrop, flight, surface };
}
