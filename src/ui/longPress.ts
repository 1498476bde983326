import { useState } from 'react';

import { cancelPress } from '@/platform/cancelPress';

/** Of messages, media, the send button and channel posts alike. */
export const LONG_PRESS_DELAY_MS = 300;

/** A finger that is lifted after a long press may still count as a tap. */
const LONG_PRESS_TAP_SUPPRESS_MS = 700;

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

type Handler<Args extends unknown[]> = (...args: Args) => void;

/** Handlers for a pressable, or for several side by side: the tap that may follow a long press is ignored. */
export const useTapUnlessLongPress = <Args extends unknown[]>(
  onPress?: Handler<Args>,
  onLongPress?: Handler<Args>,
) => {
  const [gate] = useState(() => createPressGate());
  return {
    onPress:
      onPress &&
      ((...args: Args) => {
        if (gate.shouldFirePress(Date.now())) onPress(...args);
      }),
    onLongPress:
      onLongPress &&
      ((...args: Args) => {
        gate.markLongPress(Date.now());
        // The finger is still down, and comes up over what this may open.
        cancelPress();
        onLongPress(...args);
      }),
  };
};
