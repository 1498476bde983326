/*
 * Places its children in a centred row at the bottom of the screen and shifts it by an animated
 * offset. The offset combines the bottom inset, the composer's shift and the keyboard's progress,
 * and is worked out in an animated style, so following the keyboard needs no React render.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { captureChromeOffset } from '@/composer/metrics';
import { useKeyboardProgress } from '@/platform/typing/keyboardMotion';
import { theme } from '@/ui/theme';

import type { CaptureSession } from '../captureSession';
import { useComposerShift } from './useComposerShift';

interface CaptureRowProps {
  capture: CaptureSession;
  children: ReactNode;
}

/** Lies where the composer's row does, and rides on the keyboard with it. */
export function CaptureRow({ capture, children }: CaptureRowProps) {
  const { bottom, left, right } = useSafeAreaInsets();
  const shift = useComposerShift(capture);
  const progress = useKeyboardProgress();
  const place = useAnimatedStyle(() => {
    // The shared values have to be read inside this worklet; read outside it, they would not move
    // the row.
    const y = captureChromeOffset(theme.space.sm, bottom, shift.get(), progress.get());
    return { transform: [{ translateY: y }] };
  });
  return (
    <Animated.View style={[styles.band, { paddingLeft: left, paddingRight: right }, place]}>
      <View style={styles.row}>{children}</View>
    </Animated.View>
  );
}

/**
 * With "box-none", band and row take no touches themselves: the buttons work, and the gaps between
 * them let touches through.
 */
const styles = StyleSheet.create({
  band: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  row: {
    width: '100%',
    maxWidth: theme.layout.content,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: theme.space.sm,
    paddingHorizontal: theme.space.sm,
    pointerEvents: 'box-none',
  },
});
