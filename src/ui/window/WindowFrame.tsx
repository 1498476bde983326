import { StatusBar } from 'expo-status-bar';
import {
  createContext,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
  type ReactNode,
} from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { onHardwareBack } from '@/platform/hardwareBack';
import { useReducedMotion } from '@/platform/reducedMotion';

import { openWindows } from './openWindows';
import { useJustOpened } from '../layout/JustOpened';
import { sheetTimings } from '../sheet/motion';
import { easeOut } from '../sheet/useSheetMotion';

export interface WindowFrameProps {
  id: string;
  /** For screen readers. */
  label: string;
  /** How it comes and goes. A window that takes another one's place does so with `none`. */
  motion: 'slide' | 'fade' | 'none';
  /** The system's back key. */
  onBack: () => void;
  /** Dark whatever the theme is: the system's bars are drawn light on it. */
  isDark?: boolean;
  children: ReactNode;
}

export const ClosingContext = createContext(false);

export function WindowFrame({ id, label, motion, onBack, isDark, children }: WindowFrameProps) {
  const isClosing = useContext(ClosingContext);
  const { height } = useWindowDimensions();
  const timings = sheetTimings(useReducedMotion());
  const isInstant = motion === 'none';
  const [startsInstantly] = useState(isInstant);
  const progress = useSharedValue(startsInstantly ? 1 : 0);

  useEffect(() => {
    const forget = () => openWindows.forget(id);
    if (isClosing && isInstant) return forget();
    const [to, duration] = isClosing ? [0, timings.close] : [1, timings.open];
    progress.set(
      withTiming(to, easeOut(duration), (isFinished) => {
        if (isFinished && isClosing) scheduleOnRN(forget);
      }),
    );
  }, [id, isClosing, isInstant, progress, timings.open, timings.close]);

  const goBack = useEffectEvent(onBack);
  useEffect(() => (isClosing ? undefined : onHardwareBack(() => goBack())), [isClosing]);

  const moving = useAnimatedStyle(() =>
    motion === 'slide'
      ? { opacity: 1, transform: [{ translateY: (1 - progress.get()) * height }] }
      : { opacity: progress.get(), transform: [] },
  );

  return (
    <Animated.View
      role="dialog"
      aria-modal
      aria-label={label}
      style={[styles.window, isClosing && styles.closing, moving]}
    >
      {isDark && !isClosing && <StatusBar style="light" />}
      <View style={styles.window} {...useJustOpened()}>
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  /** While it goes, the screen below can be used already. */
  closing: { pointerEvents: 'none' },
});
