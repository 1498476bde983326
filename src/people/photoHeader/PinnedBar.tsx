import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  useAnimatedStyle,
  type SharedValue,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { theme, useTheme } from '@/ui/theme';

interface PinnedBarProps {
  /** How far the scroller is scrolled. */
  y: SharedValue<number>;
  /** How far it is scrolled when the header is collapsed. */
  range: SharedValue<number>;
  heroVisible: number;
  children: ReactNode;
}

/** Stays at the top, and has something behind it as soon as rows pass beneath. */
export function PinnedBar({ y, range, heroVisible, children }: PinnedBarProps) {
  const { color } = useTheme();
  const { top } = useSafeAreaInsets();
  const height = top + BAR;
  const reached = heroVisible - height;
  const band = useAnimatedStyle(() => ({
    opacity: interpolate(
      y.get() - range.get(),
      [reached - FADE, reached],
      [0, 1],
      Extrapolation.CLAMP,
    ),
  }));
  return (
    <View style={[styles.bar, { paddingTop: top + ABOVE }]}>
      <Animated.View style={[styles.band, { height: height + FADE }, band]}>
        <View style={[styles.fill, { backgroundColor: color.bg }]} />
        <LinearGradient colors={[color.bg, `${color.bg}00`]} style={styles.fade} />
      </Animated.View>
      {children}
    </View>
  );
}

const ABOVE = 8;
/** Its buttons with the space around them, below the phone's status. */
const BAR = 44 + 2 * ABOVE;
const FADE = 16;

const styles = StyleSheet.create({
  bar: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    width: '100%',
    maxWidth: theme.layout.content,
    marginHorizontal: 'auto',
    pointerEvents: 'box-none',
  },
  band: { position: 'absolute', top: 0, left: 0, right: 0, pointerEvents: 'none' },
  fill: { flex: 1 },
  fade: { height: FADE },
});
