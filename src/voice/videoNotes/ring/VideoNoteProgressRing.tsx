/*
 * Draws the progress of a video note as a ring from two half arcs, each turned behind a window
 * that shows one side of the circle. One shared value from 0 to 1 drives the arcs and the dot at
 * their head, so progress needs no render. Only a change of `playing` renders, and then style
 * transitions draw the ring in or out and resize the dot.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { css, useAnimatedStyle, type SharedValue } from 'react-native-reanimated';

import { clamp } from '@/lib/numbers';
import { theme, useTheme } from '@/ui/theme';

import { ringHalfRotations } from './ringGeometry';

interface VideoNoteProgressRingProps {
  /** From 0 to 1. */
  progress: SharedValue<number>;
  /**
   * Also the ring's distance from the edge and the size of the round ends, so all three stay in
   * step.
   */
  strokeWidth?: number;
  /** Absent while a note is recorded. One that is paused draws in and shows a knob. */
  playing?: boolean;
}

/**
 * Lies over a round video note and fills clockwise. Only turned views, which a phone moves without drawing
 * them again: an arc that is drawn would cost the video its frames.
 */
export function VideoNoteProgressRing({
  progress,
  strokeWidth = 4,
  playing,
}: VideoNoteProgressRingProps) {
  const { color } = useTheme();
  // At 0.25 the angle is 90 and this half is turned by -90, so only the quarter from 12 to 3
  // o'clock reaches into its window. From 0.5 on it stays at 0, filled.
  const right = useAnimatedStyle(() => {
    const { right: turn, arcVisible } = ringHalfRotations(progress.get());
    return { opacity: arcVisible ? 1 : 0, transform: [{ rotate: `${turn}deg` }] };
  });
  // Hidden up to the half, where its turn is 0 and the arc would only touch the cut. At 0.75 it is
  // turned by 90 and fills 6 to 9 o'clock.
  const left = useAnimatedStyle(() => {
    const { left: turn, leftVisible } = ringHalfRotations(progress.get());
    return { opacity: leftVisible ? 1 : 0, transform: [{ rotate: `${turn}deg` }] };
  });
  const outline = { borderWidth: strokeWidth };
  const arc = [
    styles.arc,
    outline,
    { borderTopColor: color.onMedia, borderRightColor: color.onMedia },
  ];
  // Compared with false on purpose: an absent value must not count as paused.
  const isPaused = playing === false;

  return (
    <Animated.View
      style={[
        styles.ring,
        { inset: strokeWidth },
        playing !== undefined && motion.ring,
        isPaused && motion.drawnIn,
      ]}
    >
      <View style={[styles.outline, outline, { borderColor: color.onMediaTrack }]} />
      <View style={[styles.half, styles.rightHalf]}>
        <Animated.View style={[styles.whole, styles.rightHalf, right]}>
          <View style={arc} />
        </Animated.View>
      </View>
      <View style={[styles.half, styles.leftHalf]}>
        <Animated.View style={[styles.whole, styles.leftHalf, left]}>
          <View style={arc} />
        </Animated.View>
      </View>
      {playing !== undefined && (
        <Head progress={progress} strokeWidth={strokeWidth} isKnob={isPaused} />
      )}
    </Animated.View>
  );
}

interface HeadProps {
  progress: SharedValue<number>;
  strokeWidth: number;
  isKnob: boolean;
}

/** Rounds the arc off at both ends; the one that moves grows into the knob. */
function Head({ progress, strokeWidth, isKnob }: HeadProps) {
  const { color } = useTheme();
  // The negative margin puts the dot's middle, not its left edge, on 12 o'clock.
  const dot = [
    styles.dot,
    { width: strokeWidth, height: strokeWidth, marginLeft: -strokeWidth / 2 },
    { backgroundColor: color.onMedia },
  ];
  // Turns a layer as large as the ring, which carries the dot at its top around the centre: 0.25
  // gives 90 degrees.
  const turned = useAnimatedStyle(() => {
    const share = clamp(progress.get(), 0, 1);
    return { transform: [{ rotate: `${share * 360}deg` }] };
  });
  // At zero a round end without an arc would be a lone dot.
  const begun = useAnimatedStyle(() => ({ opacity: progress.get() > 0 ? 1 : 0 }));
  // A paused clip shows its knob even at zero.
  const seen = useAnimatedStyle(() => ({ opacity: isKnob || progress.get() > 0 ? 1 : 0 }));
  return (
    <>
      <Animated.View style={[dot, begun]} />
      <Animated.View style={[StyleSheet.absoluteFill, turned]}>
        <Animated.View style={seen}>
          <Animated.View style={[dot, motion.ring, isKnob && motion.knob]} />
        </Animated.View>
      </Animated.View>
    </>
  );
}

/**
 * The turned layers are twice as wide as their windows and share their outer edge, so they turn
 * around the centre of the whole ring.
 */
const styles = StyleSheet.create({
  ring: { position: 'absolute', pointerEvents: 'none' },
  outline: { ...StyleSheet.absoluteFill, borderRadius: theme.radius.full },
  half: { position: 'absolute', top: 0, bottom: 0, width: '50%', overflow: 'hidden' },
  leftHalf: { left: 0 },
  rightHalf: { right: 0 },
  whole: { position: 'absolute', top: 0, bottom: 0, width: '200%' },
  // Two sides of a frame, turned to fill the right half.
  arc: {
    ...StyleSheet.absoluteFill,
    borderRadius: theme.radius.full,
    borderColor: 'transparent',
    transform: [{ rotate: '45deg' }],
  },
  dot: { position: 'absolute', top: 0, left: '50%', borderRadius: theme.radius.full },
});

/**
 * The knob lies inside the ring and shrinks with it: a stroke of 4 becomes 8, then about 7 on
 * screen.
 */
const motion = css.create({
  ring: {
    transform: [{ scale: 1 }],
    transitionProperty: 'transform',
    transitionDuration: 180,
  },
  drawnIn: { transform: [{ scale: 0.88 }] },
  knob: { transform: [{ scale: 2 }] },
});
