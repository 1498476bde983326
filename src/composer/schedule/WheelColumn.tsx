/*
 * Shows five rows of a list and selects the one that is turned to the middle. useWheel holds the
 * position: its offset moves the rows through an animated style without a render, while its middle
 * decides which rows are drawn at all. Drags, steps and screen reader actions all go through
 * useWheel, which reports a new row with onIndexChange; the owner must hand it back as index for
 * it to look selected.
 */
import { memo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { useSteppingInput } from '@/platform/steppingInput';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { useWheel } from './useWheel';
import { ROW_HEIGHT } from './wheel';

interface WheelColumnProps {
  labels: readonly string[];
  index: number;
  onIndexChange: (index: number) => void;
  accessibilityLabel: string;
  /** Its share of the width. */
  flex: number;
}

/** Five rows can be seen, and a fast wheel is ahead of what was drawn for it. */
const DRAWN_EACH_WAY = 12;

/** A wheel of values that is turned with a finger, the mouse, the keys or a screen reader. */
export function WheelColumn({
  labels,
  index,
  onIndexChange,
  accessibilityLabel,
  flex,
}: WheelColumnProps) {
  const view = useRef<View>(null);
  const { offset, middle, pan, step } = useWheel({ count: labels.length, index, onIndexChange });
  // The offset grows as the rows move up: at 80 points row 2 stands where row 0 stood at 0.
  const turned = useAnimatedStyle(() => ({ transform: [{ translateY: -offset.get() }] }));
  useSteppingInput(view, ROW_HEIGHT, step);
  // With 30 in the middle, rows 18 to 42 are drawn. Near the start the limit of 0 is needed, since
  // slice would count a negative start from the end of the labels.
  const first = Math.max(0, middle - DRAWN_EACH_WAY);
  return (
    <GestureDetector gesture={pan} touchAction="none">
      <View
        ref={view}
        accessible
        tabIndex={0}
        role="slider"
        accessibilityLabel={accessibilityLabel}
        aria-valuemin={0}
        aria-valuemax={labels.length - 1}
        aria-valuenow={index}
        aria-valuetext={labels[index]}
        accessibilityActions={ACTIONS}
        onAccessibilityAction={({ nativeEvent }) =>
          step(nativeEvent.actionName === 'increment' ? 1 : -1)
        }
        style={[styles.window, { flex }]}
      >
        <Animated.View style={turned}>
          {labels.slice(first, middle + DRAWN_EACH_WAY + 1).map((label, i) => (
            <Row
              key={first + i}
              label={label}
              place={first + i}
              distance={Math.min(Math.abs(first + i - index), 2)}
            />
          ))}
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

/**
 * The handler takes whatever isn't 'increment' for a step back, so a third action would need a
 * case of its own.
 */
const ACTIONS = [{ name: 'increment' }, { name: 'decrement' }];

interface RowProps {
  label: string;
  place: number;
  /** From the selected row; 2 for all that are further away. */
  distance: number;
}

/**
 * Since distance stops at 2, a selection that moves from 10 to 11 changes the props of rows 9 to
 * 12 only, and memo spares the others.
 */
const Row = memo(function Row({ label, place, distance }: RowProps) {
  return (
    <View style={[styles.row, { top: place * ROW_HEIGHT, opacity: distance > 1 ? 0.5 : 1 }]}>
      <Text
        numberOfLines={1}
        weight={distance ? 'regular' : 'semibold'}
        color={distance ? 'textMuted' : 'ink'}
      >
        {label}
      </Text>
    </View>
  );
});

/**
 * Rows are placed by their own top, so those left out above the first drawn one leave no gap to
 * fill.
 */
const styles = StyleSheet.create({
  window: {
    height: 5 * ROW_HEIGHT,
    // The selected row stands in the middle.
    paddingTop: 2 * ROW_HEIGHT,
    overflow: 'hidden',
  },
  row: {
    position: 'absolute',
    start: 0,
    end: 0,
    height: ROW_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: theme.space.xs,
  },
});
