/*
 * One pan gesture serves the whole area. A row hands itself over through TouchContext, and the
 * gesture's callbacks read it from a shared value, drag it with dragRow and let releaseRow settle
 * it. Each new touch empties both shared values, so a touch that no row claims moves nothing.
 */
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { SLOP, TouchContext, type SwipeAreaProps, type SwipedRow } from './rowTouch';
import { dragRow, releaseRow } from './swipedRow';

/** Lets the rows in it be swiped, with one gesture for all: with one each, rows took twice as long to draw. */
export function SwipeArea({ enabled, onTouch, children }: SwipeAreaProps) {
  const touched = useSharedValue<SwipedRow | null>(null);
  const start = useSharedValue<number | null>(null);
  const touch = useCallback((row: SwipedRow) => touched.set(row), [touched]);

  const pan = Gesture.Pan()
    .enabled(enabled)
    .maxPointers(1)
    .activeOffsetX([-SLOP, SLOP])
    .failOffsetY([-SLOP, SLOP])
    .onBegin(() => {
      touched.set(null);
      start.set(null);
      scheduleOnRN(onTouch, true);
    })
    .onUpdate(({ translationX }) => {
      const row = touched.get();
      if (!row) return;
      // The translation counts from where the gesture began, so it is added to one fixed place:
      // from -80, ways of 30 and 40 give -50 and -40.
      const from = start.get() ?? row.offset.get();
      if (!dragRow(row, from, translationX) || start.get() !== null) return;
      start.set(from);
      scheduleOnRN(row.setMoved, true);
    })
    .onEnd(({ velocityX }) => {
      const row = touched.get();
      // A resting row pulled right stays at 0, so no start was kept and nothing has to settle.
      if (row && start.get() !== null) releaseRow(row, velocityX);
    })
    .onFinalize(() => scheduleOnRN(onTouch, false));

  return (
    <TouchContext value={touch}>
      <GestureDetector gesture={pan}>
        <View style={styles.area}>{children}</View>
      </GestureDetector>
    </TouchContext>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
