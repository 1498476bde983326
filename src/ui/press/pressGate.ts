/** A finger that is lifted after a long press may still count as a tap. */
export const LONG_PRESS_TAP_SUPPRESS_MS = 700;

/** Takes times in milliseconds. */
export const createPressGate = (suppressMs = LONG_PRESS_TAP_SUPPRESS_MS) => {
  let longPressedAt = -Infinity;
  return {
    markLongPress(now: number) {
      longPressedAt = now;
    },
    shouldFirePress: (now: number) => now - longPressedAt >= suppressMs,
  };
};
