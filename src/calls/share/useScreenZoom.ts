import { useEffect, useEffectEvent, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import type { Point, Size } from '@/lib/geometry';

import {
  clampZoom,
  IDENTITY_ZOOM,
  isZoomed,
  panBy,
  toggleZoom,
  zoomBetween,
  type ZoomState,
} from './zoom';

const MIDDLE: Point = { x: 0, y: 0 };

const fromMiddle = ({ x, y }: Point, { width, height }: Size): Point => {
  'worklet';
  return { x: x - width / 2, y: y - height / 2 };
};

const ease = (zoom: ZoomState) => {
  'worklet';
  return withTiming({ ...zoom }, { duration: 160 });
};

/** Two fingers enlarge the picture, one moves it while it is enlarged, and two taps do and undo it. */
export const useScreenZoom = (shownId: string, source: Size, viewport: Size) => {
  const zoom = useSharedValue(IDENTITY_ZOOM);
  /** Where the middle of two fingers is: the pinch itself tells it in the window's coordinates in a browser. */
  const fingers = useSharedValue(MIDDLE);
  /** What the gesture under way began with. */
  const start = useSharedValue({ zoom: IDENTITY_ZOOM, fingers: MIDDLE });

  const begin = () => {
    'worklet';
    start.set({ zoom: zoom.get(), fingers: fingers.get() });
  };

  const follow = ({ allTouches }: { allTouches: Point[] }) => {
    'worklet';
    const a = allTouches[0];
    const b = allTouches.at(1);
    if (b) fingers.set(fromMiddle({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, viewport));
  };

  const pinch = Gesture.Pinch()
    .onTouchesDown(follow)
    .onTouchesMove(follow)
    .onStart(begin)
    .onUpdate(({ scale }) => {
      const from = start.get();
      const to = from.zoom.scale * scale;
      zoom.set(zoomBetween(from.zoom, from.fingers, fingers.get(), to, source, viewport));
    });

  const pan = Gesture.Pan()
    .maxPointers(1)
    .onStart(begin)
    .onUpdate(({ translationX, translationY }) => {
      if (!isZoomed(zoom.get())) return;
      zoom.set(panBy(start.get().zoom, translationX, translationY, source, viewport));
    });

  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    // A finger that moves is no tap: the pan waits for that.
    .maxDistance(10)
    .onEnd((tap, isCompleted) => {
      if (!isCompleted) return;
      zoom.set(ease(toggleZoom(zoom.get(), fromMiddle(tap, viewport), source, viewport)));
    });

  // The phone was turned, or another window is shared.
  const stayWithin = useEffectEvent(() => zoom.set(clampZoom(zoom.get(), source, viewport)));
  useEffect(() => stayWithin(), [source.width, source.height, viewport.width, viewport.height]);

  // Another screen has taken its place.
  useEffect(() => zoom.set(IDENTITY_ZOOM), [shownId, zoom]);

  const [isEnlarged, setEnlarged] = useState(false);
  useAnimatedReaction(
    () => isZoomed(zoom.get()),
    (isNow, before) => {
      if (isNow !== before) scheduleOnRN(setEnlarged, isNow);
    },
  );

  const style = useAnimatedStyle(() => {
    const { scale, x, y } = zoom.get();
    return { transform: [{ translateX: x }, { translateY: y }, { scale }] };
  });

  return {
    isEnlarged,
    style,
    gesture: Gesture.Simultaneous(pinch, Gesture.Exclusive(doubleTap, pan)),
    reset: () => zoom.set(IDENTITY_ZOOM),
  };
};
