import { createContext, use, useCallback, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue, withSpring, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { clamp } from '@/lib/numbers';
import { cancelPress } from '@/platform/cancelPress';
import { useActionSheetOpen } from '@/ui/sheet';

const ROW_SETTLE_MS = 250;
/** The way of the finger that decides between a swipe and a scroll. */
const SLOP = 10;

interface SwipedRow {
  /** Below zero: to the left. */
  offset: SharedValue<number>;
  /** The furthest that it moves. */
  width: number;
  setMoved: (moved: boolean) => void;
}

const TouchContext = createContext<(row: SwipedRow) => void>(() => {});

/** A row calls it when a finger comes down on it, and that finger then moves it. */
export const useRowTouch = () => use(TouchContext);

export const settleRow = ({ offset, setMoved }: SwipedRow, target: number, velocity = 0) => {
  'worklet';
  const spring = { duration: ROW_SETTLE_MS, dampingRatio: 1, velocity, overshootClamping: true };
  offset.set(
    withSpring(target, spring, (finished) => {
      if (finished && target === 0) scheduleOnRN(setMoved, false);
    }),
  );
};

interface SwipeAreaProps {
  /** Hears when a finger comes down, and when it has gone or scrolls. */
  onTouch: (isTouched: boolean) => void;
  children: ReactNode;
}

/** Lets the rows in it be swiped, with one gesture for all: with one each, rows took twice as long to draw. */
export function SwipeArea({ onTouch, children }: SwipeAreaProps) {
  const touched = useSharedValue<SwipedRow | null>(null);
  const start = useSharedValue<number | null>(null);
  const touch = useCallback((row: SwipedRow) => touched.set(row), [touched]);
  const sheetOpen = useActionSheetOpen();

  const pan = Gesture.Pan()
    // The finger whose long press opened a menu doesn't move the row under it.
    .enabled(!sheetOpen)
    .maxPointers(1)
    .activeOffsetX([-SLOP, SLOP])
    .failOffsetY([-SLOP, SLOP])
    .onBegin(() => {
      touched.set(null);
      start.set(null);
      scheduleOnRN(onTouch, true);
    })
    .onStart(() => cancelPress())
    .onUpdate(({ translationX }) => {
      const row = touched.get();
      if (!row) return;
      const from = start.get() ?? row.offset.get();
      const offset = clamp(from + translationX, -row.width, 0);
      if (start.get() === null) {
        if (offset === from) return;
        start.set(from);
        scheduleOnRN(row.setMoved, true);
      }
      row.offset.set(offset);
    })
    .onEnd(({ velocityX }) => {
      const row = touched.get();
      if (!row || start.get() === null) return;
      const offset = row.offset.get();
      const target = offset < -row.width / 2 ? -row.width : 0;
      // A finger that was going the other way gives no impetus: the row never bounces.
      const isOnItsWay = velocityX * (target - offset) > 0;
      settleRow(row, target, isOnItsWay ? velocityX : 0);
    })
    .onFinalize(() => scheduleOnRN(onTouch, false));

  return (
    <TouchContext value={touch}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View style={styles.area}>{children}</View>
      </GestureDetector>
    </TouchContext>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
