/*
 * Keeps the scroll offset of the thumbnail strip and changes it by drag, wheel or key. The offset
 * lives in a shared value, so movement needs no render; a coarse copy in React state decides which
 * thumbnails are drawn. Whatever moves the strip keeps its target between 0 and the part that
 * doesn't fit. The caller has to attach the returned layer and pan to the same area, since both
 * compare positions in it with the strip's start.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { View } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  useAnimatedReaction,
  useSharedValue,
  withDecay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import type { Point, Size } from '@/lib/geometry';
import { clamp } from '@/lib/numbers';
import { cancelPress } from '@/platform/cancelPress';
import { onWheelTurn, type WheelTurn } from '@/platform/wheelTurns';

import { SPARE_THUMBNAILS, THUMBNAIL, type Place, type Strip } from './arrangement/places';

const CATCH_UP_MS = 200;

/** Moves a strip by hand. Its tiles lie on the same layer as the large one, so no list can hold them. */
export const useStripScroll = (strip: Strip | null, width: number, height: number) => {
  const { isVertical = false, start = 0, length = 0 } = strip ?? {};
  const view = isVertical ? height : width;
  // A strip of 1000 in a view of 600 scrolls up to 400; one that fits gives 0, which also turns
  // the drag off.
  const most = Math.max(0, length - view);
  const spare = SPARE_THUMBNAILS * (isVertical ? THUMBNAIL.height : THUMBNAIL.width);
  const scroll = useSharedValue(0);
  const from = useSharedValue(0);
  const isHeld = useSharedValue(false);

  /** Rounded: only what comes into sight has to be drawn. */
  const [seenFrom, setSeenFrom] = useState(0);
  // In a horizontal strip spare is 2 * 112 = 224, so an offset of 300 is rounded to 224 and React
  // hears of a change only about every 224 px.
  useAnimatedReaction(
    () => Math.round(scroll.get() / spare) * spare,
    (now, before) => {
      if (now !== before) scheduleOnRN(setSeenFrom, now);
    },
  );

  // When people leave or the view grows, the old offset may lie beyond the new end.
  useEffect(() => {
    if (scroll.get() > most) scroll.set(withTiming(most, { duration: CATCH_UP_MS }));
  }, [most, scroll]);

  const layer = useRef<View>(null);
  // An effect event reads the present strip and limits, although the listener is attached just
  // once.
  const turnWheel = useEffectEvent(({ x, y, by }: WheelTurn) => {
    if ((isVertical ? x : y) >= start) scroll.set(clamp(scroll.get() + by, 0, most));
  });
  useEffect(() => onWheelTurn(layer.current, (turn) => turnWheel(turn)), []);

  /** What a key has led to comes into the middle. */
  const bringIntoSight = ({ x, y, width: across, height: down }: Size & Point) => {
    // A thumbnail at 1200 has its middle at 1256; in a view of 600 the offset becomes 956, or the
    // nearest end.
    const middle = isVertical ? y + down / 2 : x + across / 2;
    scroll.set(withTiming(clamp(middle - view / 2, 0, most), { duration: CATCH_UP_MS }));
  };

  const pan = Gesture.Pan()
    .enabled(most > 0)
    .maxPointers(1)
    .onBegin(({ x, y }) => {
      // The large tile lies on the same layer, so a drag counts only if it begins at the strip's
      // start or past it. The touch also stops a strip that is still coasting.
      isHeld.set((isVertical ? x : y) >= start);
      if (isHeld.get()) cancelAnimation(scroll);
    })
    .onStart(() => {
      cancelPress();
      from.set(scroll.get());
    })
    .onUpdate(({ translationX, translationY }) => {
      // Content follows the finger: 50 px to the left adds 50 to the offset. The velocity below is
      // negated for the same reason.
      const way = isVertical ? translationY : translationX;
      if (isHeld.get()) scroll.set(clamp(from.get() - way, 0, most));
    })
    .onEnd(({ velocityX, velocityY }) => {
      const velocity = -(isVertical ? velocityY : velocityX);
      if (isHeld.get()) scroll.set(withDecay({ velocity, clamp: [0, most] }));
    });

  const isInSight = (place: Place) => {
    if (place.kind !== 'thumbnail') return true;
    // The margins make up for the rounding of seenFrom and for a thumbnail's own length, as only
    // its near edge is compared. With seenFrom 448, spare 224 and a view of 600, edges from 0 to
    // 1272 count.
    const at = isVertical ? place.y : place.x;
    return at >= seenFrom - 2 * spare && at <= seenFrom + view + spare;
  };
  return { layer, pan, scroll, isInSight, bringIntoSight };
};
