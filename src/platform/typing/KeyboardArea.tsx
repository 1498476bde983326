import { useLayoutEffect, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  useKeyboardHandler,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

/**
 * Fills its parent, which reaches down to the window's edge, and rides on the keyboard. While the keyboard
 * moves, the content is only shifted; once it stands still, the content gets the room that is left, so that
 * its upper end can be reached.
 */
export function KeyboardArea({ children }: { children: ReactNode }) {
  // Negative.
  const { height } = useReanimatedKeyboardAnimation();
  const taken = useSharedValue(0);

  // The keyboard may be open already.
  useLayoutEffect(() => {
    taken.set(-height.get());
  }, [height, taken]);
  useKeyboardHandler(
    {
      onStart: ({ height: target }) => {
        'worklet';
        if (target === 0) taken.set(0);
      },
      onInteractive: () => {
        'worklet';
        taken.set(0);
      },
      onEnd: ({ height: end }) => {
        'worklet';
        taken.set(end);
      },
    },
    [],
  );
  const place = useAnimatedStyle(() => ({
    paddingTop: taken.get(),
    transform: [{ translateY: height.get() }],
  }));

  return (
    <View style={styles.window}>
      <Animated.View style={[styles.fill, place]}>{children}</Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, overflow: 'hidden' },
  // What has no room on a phone on its side goes under the header, not off the lower edge.
  fill: { flex: 1, justifyContent: 'flex-end' },
});
