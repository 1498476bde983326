import { useMemo } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

/** The space after content that runs to the screen's bottom edge. */
export const useBottomSlotPad = (base: number) => base + useSafeAreaInsets().bottom;

/** `covered`: a bar below the content already keeps clear of the bottom edge. */
export function useAboveSlotPad(base: number, covered: boolean) {
  const clear = useBottomSlotPad(base);
  return covered ? base : clear;
}

/** An inverted list shows its top at the bottom. */
export function useAboveSlotPadStyle(base: number, covered: boolean, inverted: boolean) {
  const pad = useAboveSlotPad(base, covered);
  return useMemo(() => (inverted ? { paddingTop: pad } : { paddingBottom: pad }), [pad, inverted]);
}
