/*
 * Draws the two pills that take turns at one place above the record button: a lock that is only
 * looked at, and a button that can be pressed. Both share the same base style, so the place stays
 * the same when one replaces the other.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';

import { RECORD_BUTTON_SIZE } from '@/composer/metrics';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Above the record button, where a finger slides up to lock a take. */
export function LockHint({ style }: { style: StyleProp<AnimatedStyle<ViewStyle>> }) {
  // The caller's style comes last and may be animated, so it can move or fade the pill over its
  // base look.
  const styles = useThemedStyles(createStyles);
  return (
    <Animated.View style={[styles.pill, styles.untouched, style]}>
      <Icon name="lock" size={16} color="onMedia" />
    </Animated.View>
  );
}

/** In its place once the take is locked. */
export function PauseButton({ onPress }: { onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="button"
      accessibilityLabel="Пауза — остановить запись"
      onPress={onPress}
      style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
    >
      <Icon name="pause" size={16} color="onMedia" />
    </Pressable>
  );
}

/**
 * The offset from the bottom starts with the button's own size, which keeps the pill clear of it.
 * `untouched` lets touches pass through the hint.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    pill: {
      position: 'absolute',
      bottom: RECORD_BUTTON_SIZE + space.lg,
      left: 0,
      right: 0,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 14,
      backgroundColor: color.scrimControl,
      boxShadow: `0 0 0 1px ${color.onAccentSoft}`,
    },
    pressed: { opacity: 0.8 },
    untouched: { pointerEvents: 'none' },
  });
