import { useState } from 'react';

import { createPressGate } from './pressGate';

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
        onLongPress(...args);
      }),
  };
};
