import { useLayoutEffect, useRef, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  useAnimatedReaction,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { clamp } from '@/lib/numbers';
import { slowingDown } from '@/ui/sheet/motion';

import { draggedTo, restingRow, rollMs, ROW_HEIGHT, rowAt } from './wheel';

interface WheelInput {
  count: number;
  index: number;
  onIndexChange: (index: number) => void;
}

/** A wheel that reports the row in its middle while it is turned, and turns to a row that is set. */
export const useWheel = ({ count, index, onIndexChange }: WheelInput) => {
  const offset = useSharedValue(index * ROW_HEIGHT);
  /** It turns to a row that is selected already, so the rows on the way aren't. */
  const isLed = useSharedValue(false);
  const start = useSharedValue(0);
  /** The row that the wheel reported or was led to last: only another one turns it. */
  const known = useRef(index);
  /** The row in the middle; those around it are drawn. */
  const [middle, setMiddle] = useState(index);

  const select = (row: number) => {
    if (row === known.current) return;
    known.current = row;
    onIndexChange(row);
  };

  const leadTo = (row: number) => {
    isLed.set(true);
    offset.set(
      withTiming(row * ROW_HEIGHT, { duration: 250, easing: slowingDown }, (finished) => {
        if (finished) isLed.set(false);
      }),
    );
  };

  useLayoutEffect(() => {
    if (index === known.current) return;
    known.current = index;
    leadTo(index);
  });

  const onTurned = (row: number, selects: boolean) => {
    setMiddle(row);
    if (selects) select(row);
  };

  useAnimatedReaction(
    () => ({ row: rowAt(offset.get(), count), led: isLed.get() }),
    (now, before) => {
      if (!before || (now.row === before.row && now.led === before.led)) return;
      scheduleOnRN(onTurned, now.row, !now.led);
    },
  );

  const step = (rows: number) => {
    const row = clamp(known.current + rows, 0, count - 1);
    leadTo(row);
    select(row);
  };

  const settle = (velocity: number) => {
    'worklet';
    // Something else may have turned it under the finger.
    isLed.set(false);
    const target = restingRow(offset.get(), velocity, count) * ROW_HEIGHT;
    const duration = rollMs(target - offset.get(), velocity);
    offset.set(withTiming(target, { duration, easing: slowingDown }));
  };

  const pan = Gesture.Pan()
    .maxPointers(1)
    // Sooner than a list around it would take the finger for a scroll.
    .minDistance(3)
    .onBegin(() => {
      cancelAnimation(offset);
      isLed.set(false);
    })
    .onStart(() => start.set(offset.get()))
    .onUpdate(({ translationY }) => offset.set(draggedTo(start.get() - translationY, count)))
    // Also for a finger that only stopped the wheel.
    .onFinalize(({ velocityY }) => settle(-velocityY));

  return { offset, middle, pan, step };
};
