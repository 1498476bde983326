import { DOUBLE_PRESS_MS } from '@/ui/doublePress';

const LONG_PRESS_MS = 500;

export interface Touches {
  onPress?: () => void;
  onDoublePress?: () => void;
  onLongPress?: () => void;
}

/**
 * Tells a tap, a double tap and a long press apart, so that exactly one of them counts, once the finger is lifted.
 * There are many tiles, and gesture recognisers for each would take longer to set up than all the rest of it.
 */
export const createTouchSorter = () => {
  let downAt: number | null = null;
  let isSecond = false;
  let firstTap: ReturnType<typeof setTimeout> | undefined;
  const forget = () => {
    clearTimeout(firstTap);
    firstTap = undefined;
  };
  return {
    down() {
      downAt = Date.now();
      isSecond = firstTap !== undefined;
      forget();
    },
    /** Without a `down` before it a screen reader or a key has pressed. */
    up({ onPress, onDoublePress, onLongPress }: Touches) {
      const isLong = downAt !== null && Date.now() - downAt >= LONG_PRESS_MS;
      downAt = null;
      if (isLong && onLongPress) onLongPress();
      else if (!onDoublePress) onPress?.();
      else if (isSecond) onDoublePress();
      else {
        firstTap = setTimeout(() => {
          firstTap = undefined;
          onPress?.();
        }, DOUBLE_PRESS_MS);
      }
      isSecond = false;
    },
    forget,
  };
};
