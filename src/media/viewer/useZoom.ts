import { startTransition, useEffect, useEffectEvent, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { onWheelZoom } from '@/platform/wheelZoom';
import { useWindowSize } from '@/platform/windowSize';

import { SNAP_BACK } from './dismiss';
import { isZoomed, pinchedScale, wheeledScale, withinPage } from './zoom';

/** Out here, as a function within one of theirs would be no worklet on the phone: React's compiler moves it out. */
const spring = (value: number) => {
  'worklet';
  return withSpring(value, SNAP_BACK);
};
const ease = (value: number) => {
  'worklet';
  return withTiming(value, { duration: 220 });
};

/**
 * Two fingers enlarge the page in view, one moves it while it is enlarged, and two taps put it back. Since only
 * one page is in view, it is the pager as a whole that grows.
 */
export function useZoom(isPhoto: boolean) {
  const { width, height } = useWindowSize();
  const [zoomed, setZoomed] = useState(false);
  /** From the second finger on, so that the pager doesn't scroll away under them. */
  const [isHeld, setHeld] = useState(false);
  // Drawing what follows from it must not hold up the fingers.
  const tellZoomed = (isNow: boolean) => startTransition(() => setZoomed(isNow));
  const tellHeld = (isNow: boolean) => startTransition(() => setHeld(isNow));
  const scale = useSharedValue(1);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  /** Where the last pinch or pan left it. */
  const saved = useSharedValue({ scale: 1, x: 0, y: 0 });
  const reported = useSharedValue(false);

  const report = (isNow: boolean) => {
    'worklet';
    if (reported.get() === isNow) return;
    reported.set(isNow);
    scheduleOnRN(tellZoomed, isNow);
  };

  const reset = (animate: (value: number) => number) => {
    'worklet';
    scale.set(animate(1));
    x.set(animate(0));
    y.set(animate(0));
    saved.set({ scale: 1, x: 0, y: 0 });
    report(false);
  };

  /** What was moved past the page's edges returns to them. */
  const settle = () => {
    'worklet';
    const now = scale.get();
    if (!isZoomed(now)) return reset(spring);
    const edge = { x: withinPage(x.get(), now, width), y: withinPage(y.get(), now, height) };
    if (edge.x !== x.get()) x.set(spring(edge.x));
    if (edge.y !== y.get()) y.set(spring(edge.y));
    saved.set({ scale: now, ...edge });
  };

  const pinch = Gesture.Pinch()
    .onTouchesDown(({ numberOfTouches }, gesture) => {
      if (!isPhoto) gesture.fail();
      else if (numberOfTouches === 2) scheduleOnRN(tellHeld, true);
    })
    .onUpdate(({ scale: factor }) => {
      scale.set(pinchedScale(saved.get().scale, factor));
      report(isZoomed(scale.get()));
    })
    .onEnd(settle)
    .onFinalize(() => scheduleOnRN(tellHeld, false));

  const pan = Gesture.Pan()
    .maxPointers(1)
    .onTouchesDown((_, gesture) => {
      if (!reported.get()) gesture.fail();
    })
    .onStart(() => cancelPress())
    .onUpdate(({ translationX, translationY }) => {
      x.set(saved.get().x + translationX);
      y.set(saved.get().y + translationY);
    })
    .onEnd(settle);

  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .onEnd((_, isCompleted) => {
      if (isCompleted && reported.get()) reset(ease);
    });

  const turnWheel = useEffectEvent((factor: number) => {
    if (!isPhoto) return;
    scale.set(wheeledScale(saved.get().scale, factor));
    report(isZoomed(scale.get()));
    settle();
  });
  useEffect(() => onWheelZoom((factor) => turnWheel(factor)), []);

  // Its edges are elsewhere once the phone has been turned.
  const start = useEffectEvent(() => reset((value) => value));
  useEffect(() => start(), [width, height]);

  return { scale, x, y, zoomed, isHeld, gesture: Gesture.Simultaneous(doubleTap, pinch, pan) };
}
