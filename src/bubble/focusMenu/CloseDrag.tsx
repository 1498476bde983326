import type { ReactElement } from 'react';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import type { SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';

/** In points, downward. */
const CLOSE_DRAG = 12;

interface CloseDragProps {
  onClose: () => void;
  /** How far a menu has been scrolled: a drag scrolls it back before it closes anything. */
  scrolled: SharedValue<number>;
  children: ReactElement;
}

export function CloseDrag({ onClose, scrolled, children }: CloseDragProps) {
  const pan = Gesture.Pan()
    .maxPointers(1)
    .activeOffsetY(CLOSE_DRAG)
    .onTouchesDown((_, gesture) => {
      if (scrolled.get() > 0) gesture.fail();
    })
    .onStart(() => cancelPress())
    .onEnd((_, completed) => {
      if (completed) scheduleOnRN(onClose);
    });
  return <GestureDetector gesture={pan}>{children}</GestureDetector>;
}
