import { StatusBar } from 'expo-status-bar';
import { useContext, useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { clipped } from '@/platform/clipped';
import { onHardwareBack } from '@/platform/hardwareBack';
import { useReducedMotion } from '@/platform/reducedMotion';
import { useWindowSize } from '@/platform/windowSize';

import { ClosingContext, openWindows, type WindowMotion } from './openWindows';
import { DOUBLE_PRESS_MS } from '../doublePress';
import { useJustOpened } from '../layout/JustOpened';
import { sheetTimings } from '../sheet/motion';
import { easeOut } from '../sheet/useSheetMotion';
import { useTheme } from '../theme';

export interface WindowFrameProps {
  id: string;
  /** For screen readers. */
  label: string;
  /** How it comes and goes. A window that takes another one's place does so with `none`. */
  motion: WindowMotion;
  /** The system's back key. */
  onBack: () => void;
  /** Dark whatever the theme is: the system's bars are drawn light on it. */
  isDark?: boolean;
  /** It leaves a part of the screen in sight, which is dimmed. */
  isSheet?: boolean;
  children: ReactNode;
}

export function WindowFrame(props: WindowFrameProps) {
  const { id, label, onBack, isDark, isSheet, children } = props;
  const closing = useContext(ClosingContext);
  const isClosing = closing !== undefined;
  const motion = closing ?? props.motion;
  const { color } = useTheme();
  const { height } = useWindowSize();
  const timings = sheetTimings(useReducedMotion());
  const isInstant = motion === 'none';
  const [startsInstantly] = useState(isInstant);
  const progress = useSharedValue(startsInstantly ? 1 : 0);

  useEffect(() => {
    if (!isClosing) {
      progress.set(withTiming(1, easeOut(timings.open)));
      return undefined;
    }
    if (!isInstant) progress.set(withTiming(0, easeOut(timings.close)));
    // Without a motion, only once it is covered by the one that takes its place.
    const stay = isInstant ? 2 * timings.open : DOUBLE_PRESS_MS;
    const timer = setTimeout(() => openWindows.forget(id), stay);
    return () => clearTimeout(timer);
  }, [id, isClosing, isInstant, progress, timings.open, timings.close]);

  const goBack = useEffectEvent(onBack);
  useEffect(() => (isClosing ? undefined : onHardwareBack(() => goBack())), [isClosing]);

  const moving = useAnimatedStyle(() =>
    motion === 'slide'
      ? { opacity: 1, transform: [{ translateY: (1 - progress.get()) * height }] }
      : { opacity: progress.get(), transform: [] },
  );
  const dimming = useAnimatedStyle(() => ({ opacity: progress.get() }));

  return (
    <View
      role="dialog"
      aria-modal
      aria-label={label}
      style={[styles.window, isClosing && styles.closing]}
    >
      {isDark && !isClosing && <StatusBar style="light" />}
      {isSheet && (
        <Animated.View style={[styles.window, { backgroundColor: color.scrimControl }, dimming]} />
      )}
      <Animated.View style={[styles.window, moving]} {...useJustOpened()}>
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, ...clipped },
  /** A second press on its way out is for nobody, least of all for the screen below. */
  closing: { pointerEvents: 'box-only' },
});
