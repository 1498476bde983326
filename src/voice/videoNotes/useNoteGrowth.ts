import { useRef, type RefObject } from 'react';
import type { View } from 'react-native';

import type { GrowthHandlers } from '@/bubble/types';
import { useStableFunctions } from '@/ui/useStableFunctions';

interface Grown {
  /** Its diameter; null at rest. */
  size: number | null;
  /** It is seen to get there. */
  isSmooth: boolean;
}

export const AT_REST: Grown = { size: null, isSmooth: true };

export interface NoteGrowth extends Partial<GrowthHandlers> {
  isLastRow?: boolean;
  grown?: Grown;
  /** Its place is looked for anew when that changes. */
  columnWidth?: number;
  onGrownChange?: (grown: Grown) => void;
}

/** The note's own part in growing: its size is with the bubble around it, which makes room. */
export const useNoteGrowth = (
  circle: RefObject<View | null>,
  restSize: number,
  { isLastRow = false, grown = AT_REST, ...props }: NoteGrowth,
) => {
  /** It may begin or end while its place is measured. */
  const isHeld = useRef(false);
  const change = (next: Grown) => {
    if (isHeld.current === (next.size !== null)) props.onGrownChange?.(next);
  };
  return useStableFunctions({
    onGrow(isSeen: boolean) {
      const isGrown = grown.size !== null;
      if (!circle.current || !(isSeen || isGrown)) return;
      isHeld.current = true;
      const note = { isLastRow, isGrown, isSeen };
      props.onPlayStart?.(circle.current, note, (size, isSmooth) => change({ size, isSmooth }));
    },
    onShrink() {
      isHeld.current = false;
      if (circle.current && grown.size) {
        props.onPlayEnd?.(circle.current, restSize, (isSmooth) => change({ size: null, isSmooth }));
      }
    },
  });
};
