import { createContext, use, useCallback, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue, withSpring, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { SPRING_BACK } from '@/ui/sheet/motion';

import { isSwipeTriggered, SWIPE_ACTIVATION, swipeOffset } from './swipe';

/** The finger must not have gone further up or down when the swipe begins. */
const SCROLL_SLOP = 10;

interface SwipedMessage {
  /** Where the row stands, below zero to the left. */
  offset: SharedValue<number>;
  setMoved: (isMoved: boolean) => void;
  reply: () => void;
}

const TouchContext = createContext<(message: SwipedMessage) => void>(() => {});

/** A row calls it when a finger comes down on it, and that finger then moves it. */
export const useSwipeTouch = () => use(TouchContext);

interface ReplySwipeAreaProps {
  /** Not while a menu is open: the finger that opened it doesn't move the row under it. */
  enabled: boolean;
  children: ReactNode;
}

/** Lets the messages in it be swiped, with one gesture for all: one each would slow the list down. */
export function ReplySwipeArea({ enabled, children }: ReplySwipeAreaProps) {
  const touched = useSharedValue<SwipedMessage | null>(null);
  const startX = useSharedValue(0);
  const touch = useCallback((message: SwipedMessage) => touched.set(message), [touched]);

  const pan = Gesture.Pan()
    .enabled(enabled)
    .maxPointers(1)
    .activeOffsetX(-SWIPE_ACTIVATION)
    // To the right goes the swipe that leaves the screen.
    .failOffsetX(SWIPE_ACTIVATION)
    .failOffsetY([-SCROLL_SLOP, SCROLL_SLOP])
    .onBegin(({ absoluteX }) => {
      touched.set(null);
      startX.set(absoluteX);
    })
    .onStart(() => {
      cancelPress();
      const message = touched.get();
      if (message) scheduleOnRN(message.setMoved, true);
    })
    // Its `translationX` leaves out the way to where the swipe began, which is longer for a fast finger.
    .onUpdate(({ absoluteX }) => {
      touched.get()?.offset.set(-swipeOffset(absoluteX - startX.get() + SWIPE_ACTIVATION));
    })
    .onEnd((_, isCompleted) => {
      const message = touched.get();
      if (!message) return;
      const { offset, setMoved, reply } = message;
      if (isCompleted && isSwipeTriggered(-offset.get())) scheduleOnRN(reply);
      offset.set(
        withSpring(0, SPRING_BACK, (isAtRest) => {
          if (isAtRest) scheduleOnRN(setMoved, false);
        }),
      );
    });

  return (
    <TouchContext value={touch}>
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View style={styles.area}>{children}</View>
      </GestureDetector>
    </TouchContext>
  );
}

const styles = StyleSheet.create({ area: { flex: 1 } });
