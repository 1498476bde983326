import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue, withSpring, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { useWindowSize } from '@/platform/windowSize';

import { draggedBy, shouldDismissMedia, SNAP_BACK } from './dismiss';
import { isZoomed } from './zoom';

const ACTIVATION = 12;
/** A finger that has gone this far sideways turns the page. */
const SIDEWAYS = 16;

/** One finger drags the page away, unless it is enlarged. */
export function useDismissDrag(scale: SharedValue<number>, onDismiss: () => void) {
  const { height } = useWindowSize();
  const dragY = useSharedValue(0);

  const gesture = Gesture.Pan()
    .maxPointers(1)
    .activeOffsetY([-ACTIVATION, ACTIVATION])
    .failOffsetX([-SIDEWAYS, SIDEWAYS])
    .onTouchesDown((_, drag) => {
      if (isZoomed(scale.get())) drag.fail();
    })
    .onStart(() => cancelPress())
    .onUpdate(({ translationY }) => dragY.set(draggedBy(translationY)))
    .onEnd(({ translationY, velocityY }, isCompleted) => {
      // It stays where the finger left it while the viewer goes.
      if (isCompleted && shouldDismissMedia(translationY, velocityY, height)) {
        return scheduleOnRN(onDismiss);
      }
      dragY.set(withSpring(0, SNAP_BACK));
    });

  return { dragY, gesture };
}
