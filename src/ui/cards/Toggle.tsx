/*
 * Draws a switch from three layers in a clipped track: a grey fill, an accent fill that fades in
 * over it, and a thumb that slides across. It keeps no state; a change of `on` alters two style
 * values, and the transitions animate them.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { useThemedStyles, type ThemeTokens } from '../theme';

const WIDTH = 46;
const HEIGHT = 28;
const GAP = 3;
/**
 * The gap is left above and below: 28 - 2 * 3 = 22.
 */
const THUMB = HEIGHT - 2 * GAP;

const fades = { transitionProperty: 'opacity', transitionDuration: 160 } as const;
const slides = { transitionProperty: 'transform', transitionDuration: 160 } as const;

/** The picture of a switch: the row that holds it takes the presses. */
export function Toggle({ on }: { on: boolean }) {
  const styles = useThemedStyles(createStyles);
  // The track is 46 wide, so the padding leaves 40 inside, and the 22-wide thumb can travel 18,
  // which equals WIDTH - HEIGHT. The gap at the far end thus stays 3 as well.
  const thumb = { transform: [{ translateX: on ? WIDTH - HEIGHT : 0 }] };
  return (
    <View aria-hidden style={styles.track}>
      <View style={[styles.fill, styles.off]} />
      <Animated.View style={[styles.fill, styles.on, fades, { opacity: on ? 1 : 0 }]} />
      <Animated.View style={[styles.thumb, slides, thumb]} />
    </View>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    track: {
      width: WIDTH,
      height: HEIGHT,
      padding: GAP,
      borderRadius: radius.full,
      overflow: 'hidden',
    },
    fill: StyleSheet.absoluteFill,
    off: { backgroundColor: color.textMuted, opacity: 0.5 },
    on: { backgroundColor: color.accent },
    thumb: {
      width: THUMB,
      height: THUMB,
      borderRadius: radius.full,
      backgroundColor: color.onAccent,
    },
  });
