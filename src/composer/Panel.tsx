import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useKeyboardShift } from '@/platform/typing/keyboardMotion';
import { whenShown } from '@/platform/whenShown';
import { useWindowSize } from '@/platform/windowSize';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';
import type { CaptureSession } from '@/voice/recording/captureSession';

interface PanelProps {
  capture: CaptureSession;
  children: ReactNode;
}

/** In place of the keyboard. It shows up behind the one that goes, or both would lift the text for a moment. */
export function Panel({ capture, children }: PanelProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const { width } = useWindowSize();
  const shift = useKeyboardShift();
  const { panelHeight } = capture;
  useEffect(() => () => panelHeight.set(0), [panelHeight]);
  const place = useAnimatedStyle(() => ({ marginBottom: shift.get() }));
  // Beside the column there is room on a tablet, where the edges would show.
  const isCard = width > theme.layout.content;
  return (
    <Animated.View
      style={place}
      onLayout={whenShown(({ height }) => panelHeight.set(height - bottom))}
    >
      {isCard ? (
        <View style={[styles.panel, styles.card, { marginBottom: theme.space.sm + bottom }]}>
          {children}
        </View>
      ) : (
        <View style={[styles.panel, { paddingBottom: bottom }]}>{children}</View>
      )}
    </Animated.View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    panel: { backgroundColor: color.surface },
    card: { marginHorizontal: space.sm, borderRadius: radius.pill, overflow: 'hidden' },
  });
