/*
 * Draws a coloured layer over a post and plays one opacity animation on it: up from 0 to 1, a
 * stay, then back to 0. The effect starts it through a shared value that the layer's style reads,
 * and the end of the fall calls `onDone`.
 */
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useTheme } from '@/ui/theme';

const RISE_MS = 200;
const STAY_MS = 900;
const FALL_MS = 600;

/** Lights up the post that the reader was brought to. */
export function PostHighlight({ onDone }: { onDone: () => void }) {
  const { color } = useTheme();
  const opacity = useSharedValue(0);
  // The effect event calls the newest `onDone`, so a parent that passes a new function on each
  // render doesn't start the animation again.
  const finish = useEffectEvent(onDone);

  useEffect(() => {
    const done = () => finish();
    // It is no movement, and shows where to look.
    const reduceMotion = ReduceMotion.Never;
    const fall = withTiming(0, { duration: FALL_MS, reduceMotion }, (isFinished) => {
      'worklet';
      // An animation that is cancelled ends with `isFinished` false, and then `onDone` isn't
      // called. The callback runs on the UI thread, so the call has to be handed over to the RN
      // one.
      if (isFinished) scheduleOnRN(done);
    });
    opacity.set(
      withSequence(
        reduceMotion,
        withTiming(1, { duration: RISE_MS, reduceMotion }),
        withDelay(STAY_MS, fall, reduceMotion),
      ),
    );
  }, [opacity]);

  const glow = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[styles.layer, { backgroundColor: color.accentSoft }, glow]} />;
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
