/*
 * Shows a voice message being recorded, with a clock and a way to discard it. While the button is
 * held, animated styles read the shared slide value, so the bar follows the finger and the cancel
 * hint stands out more. Once the take is locked, the bar rests in place and a gap replaces the
 * hint.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn, useAnimatedStyle } from 'react-native-reanimated';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { BLINKING } from '@/voice/recording/blinking';
import { type CaptureSession, useTakes } from '@/voice/recording/captureSession';
import { cancelProgress } from '@/voice/recording/holdGesture';

/** In place of the text while a voice message is recorded; moves with the finger that holds the button. */
export function RecordingBar({ capture }: { capture: CaptureSession }) {
  const { takes, holdSlide } = capture;
  const styles = useThemedStyles(createStyles);
  // Rounded inside the selector, so the value changes about once a second and not with each new
  // elapsedMs; 1500 already counts as 2.
  const seconds = useTakes(capture, ({ elapsedMs }) => Math.round(elapsedMs / 1000));
  const isLocked = useTakes(capture, (state) => state.isLocked);
  // A positive slide means to the left, hence the minus: 30 moves the bar 30 to the left. When
  // locked, what the slide still holds no longer matters.
  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: isLocked ? 0 : -holdSlide.get() }],
  }));
  // At progress 0 the hint has opacity 0.6 and its own size, at 0.5 it has 0.8 and 1.075, at 1 it
  // has 1 and 1.15.
  const wayOut = useAnimatedStyle(() => {
    const progress = cancelProgress(holdSlide.get());
    return { opacity: 0.6 + 0.4 * progress, transform: [{ scale: 1 + 0.15 * progress }] };
  });
  return (
    <Animated.View entering={FadeIn.duration(150)} style={[styles.bar, place]}>
      <Pressable
        role="button"
        accessibilityLabel="Отменить запись"
        hitSlop={8}
        onPress={() => takes.end('discard')}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <Icon name="trash-2" size={20} color="danger" />
      </Pressable>
      <Animated.View style={[styles.dot, BLINKING]} />
      <Text style={styles.clock}>{formatClock(seconds)}</Text>
      {isLocked ? (
        <View style={styles.gap} />
      ) : (
        <Animated.View style={wayOut}>
          <Text variant="caption" color="textMuted">
            ‹ Отмена
          </Text>
        </Animated.View>
      )}
    </Animated.View>
  );
}

/**
 * Digits of equal width keep the clock from shifting as it counts.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flex: 1,
      height: 40,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingHorizontal: space.lg,
      borderRadius: radius.pill,
      backgroundColor: color.surface,
      boxShadow: `0 0 0 1px ${color.border}`,
    },
    pressed: { opacity: 0.6 },
    dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: color.danger },
    clock: { flex: 1, fontVariant: ['tabular-nums'] },
    gap: { width: 20 },
  });
