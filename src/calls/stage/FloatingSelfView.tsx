/*
 * Floats a small picture over a stage, lets a finger drag it about, and sends it to the nearest
 * corner on release. Position and corner live in Reanimated shared values, so dragging moves the
 * window without a React render. `useCorners` owns these values and returns the gesture and the
 * style that the window puts on. Nothing is mounted until the area has a size.
 */
import { useEffect, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import type { Point } from '@/lib/geometry';
import { cancelPress } from '@/platform/cancelPress';
import { Pressable } from '@/platform/Pressable';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { cornerPosition, nearestCorner, withinArea, type Corner } from './corners';

const WIDTH = 96;
const HEIGHT = 128;
const INSET = 12;
const GLIDE = { duration: 200 };
/** A finger that goes further drags the window; until then it taps. */
const TAP_SLOP = 8;

interface FloatingSelfViewProps {
  /** The area in which the window floats. */
  stageWidth: number;
  /**
   * May be less than the whole stage; positions are counted from the top left of this area.
   */
  stageHeight: number;
  label: string;
  /** Absent when there is nothing to change places with. */
  onSwap?: () => void;
  /** The picture. */
  children: ReactNode;
}

/** A small picture that can be dragged into any corner. */
export const FloatingSelfView = (props: FloatingSelfViewProps) =>
  props.stageWidth > 0 && props.stageHeight > 0 ? <FloatingWindow {...props} /> : null;

/**
 * Without `onSwap` the window is announced as an image and a tap does nothing, but it can still be
 * dragged.
 */
function FloatingWindow({
  stageWidth: width,
  stageHeight: height,
  label,
  onSwap,
  children,
}: FloatingSelfViewProps) {
  const { drag, place } = useCorners(width, height);
  return (
    <GestureDetector gesture={drag} touchAction="none">
      <Animated.View style={[styles.place, place]}>
        <Pressable
          role={onSwap ? 'button' : 'img'}
          accessibilityLabel={onSwap ? `${label}. Нажмите, чтобы поменять местами` : label}
          onPress={onSwap}
          style={styles.window}
        >
          <View style={styles.picture}>{children}</View>
          <Text size={11} color="onMedia" numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          <View style={styles.border} />
        </Pressable>
      </Animated.View>
    </GestureDetector>
  );
}

/** The window stays in its corner when the area changes, and glides to the nearest one when it is let go. */
const useCorners = (width: number, height: number) => {
  // Built again on each render, so the gesture below works with the present area.
  const geometry = { width, height, windowWidth: WIDTH, windowHeight: HEIGHT, inset: INSET };
  const corner = useSharedValue<Corner>('tr');
  // Only the first render uses this as the starting value. Mounted before the area had a size, the
  // window would start in the wrong place and glide in.
  const first = cornerPosition('tr', geometry);
  const x = useSharedValue(first.x);
  const y = useSharedValue(first.y);
  const start = useSharedValue<Point>(first);

  // Builds its own area from the numbers: depending on `geometry`, a new object each time, would
  // run this after every render and could disturb a drag.
  useEffect(() => {
    const area = { width, height, windowWidth: WIDTH, windowHeight: HEIGHT, inset: INSET };
    // Goes by the remembered corner, not by the position, so a window in the bottom right stays
    // there when the area shrinks.
    const to = cornerPosition(corner.get(), area);
    x.set(withTiming(to.x, GLIDE));
    y.set(withTiming(to.y, GLIDE));
  }, [width, height, corner, x, y]);

  const drag = Gesture.Pan()
    .minDistance(TAP_SLOP)
    .onStart(() => {
      // Otherwise letting go after a drag could also count as a tap and swap the pictures.
      cancelPress();
      // Translations are counted from the start of the gesture, so the place at that moment has to
      // be kept, even if a glide was under way.
      start.set({ x: x.get(), y: y.get() });
    })
    .onUpdate(({ translationX, translationY }) => {
      const { x: startX, y: startY } = start.get();
      // From x 100, a finger that has moved by -30 asks for 70, and the result is then held within
      // the area.
      const to = withinArea({ x: startX + translationX, y: startY + translationY }, geometry);
      x.set(to.x);
      y.set(to.y);
    })
    .onEnd(() => {
      const nearest = nearestCorner({ x: x.get(), y: y.get() }, geometry);
      const to = cornerPosition(nearest, geometry);
      // Recorded at once, not after the glide, so that a change of the area in the meantime aims
      // at the new corner.
      corner.set(nearest);
      x.set(withTiming(to.x, GLIDE));
      y.set(withTiming(to.y, GLIDE));
    });
  // The view itself sits at left 0 and top 0, which makes x and y its full offset.
  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: x.get() }, { translateY: y.get() }],
  }));
  return { drag, place };
};

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: 0,
    top: 0,
    borderRadius: radius.md,
    boxShadow: '0 4px 16px rgba(0,0,0,0.35)',
  },
  window: {
    width: WIDTH,
    height: HEIGHT,
    borderRadius: radius.md,
    overflow: 'hidden',
    backgroundColor: color.callTile,
  },
  picture: StyleSheet.absoluteFill,
  label: {
    position: 'absolute',
    left: space.xs,
    bottom: space.xs,
    maxWidth: 80,
    paddingHorizontal: 6,
    borderRadius: radius.sm,
    overflow: 'hidden',
    backgroundColor: color.scrimControl,
  },
  // Above the picture, which would cover one of the window's own.
  border: {
    ...StyleSheet.absoluteFill,
    borderWidth: 1,
    borderColor: color.onMediaBorder,
    borderRadius: radius.md,
    pointerEvents: 'none',
  },
});
