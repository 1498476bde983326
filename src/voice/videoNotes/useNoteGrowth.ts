import { useRef, useState, type RefObject } from 'react';
import type { View } from 'react-native';

import type { GrowthHandlers } from '@/bubble/types';
import { useStableFunctions } from '@/ui/useStableFunctions';

export interface NoteGrowth extends Partial<GrowthHandlers> {
  isLastRow?: boolean;
  /** Its diameter while it is grown. */
  grownSize?: number | null;
  onGrownChange?: (size: number | null) => void;
}

/** The note's own part in growing: its size is with the bubble around it, which makes room. */
export const useNoteGrowth = (
  circle: RefObject<View | null>,
  size: number,
  { isLastRow = false, grownSize, ...props }: NoteGrowth,
) => {
  const [isSmooth, setSmooth] = useState(true);
  /** It may begin or end while its place is measured. */
  const isHeld = useRef(false);
  const resize = (size: number | null, isSeen: boolean) => {
    if (isHeld.current !== (size !== null)) return;
    setSmooth(isSeen);
    props.onGrownChange?.(size);
  };
  const handlers = useStableFunctions({
    onGrow() {
      isHeld.current = true;
      if (circle.current) {
        props.onPlayStart?.(circle.current, isLastRow, (grown) => resize(grown, true));
      }
    },
    onShrink() {
      isHeld.current = false;
      if (circle.current && grownSize) {
        props.onPlayEnd?.(circle.current, size, (isSeen) => resize(null, isSeen));
      }
    },
  });
  return { isSmooth, handlers };
};
