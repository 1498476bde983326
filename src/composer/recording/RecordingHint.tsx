/*
 * Shows the capture session's current hint as a pill that fades in and out, and nothing while the
 * hint is empty.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';

import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import type { CaptureSession } from '@/voice/recording/captureSession';

/** Floats above the record button. */
export function RecordingHint({ capture: { hint } }: { capture: CaptureSession }) {
  const styles = useThemedStyles(createStyles);
  // The text lives outside React, so it is read through a subscription; get must return the same
  // value until the hint changes.
  const text = useSyncExternalStore(hint.subscribe, hint.get);
  if (!text) return null;
  return (
    <Animated.View
      entering={FadeIn.duration(150)}
      exiting={FadeOut.duration(150)}
      role="status"
      style={styles.pill}
    >
      <Text variant="caption" color="surface">
        {text}
      </Text>
    </Animated.View>
  );
}

/**
 * The pill's lower edge is set from the top of its parent, so it moves with the parent's height.
 * Presses pass through it.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    pill: {
      position: 'absolute',
      bottom: '100%',
      right: space.sm,
      marginBottom: space.sm,
      paddingHorizontal: space.md,
      paddingVertical: space.xs,
      borderRadius: radius.pill,
      // Messages lie below it.
      backgroundColor: color.ink,
      pointerEvents: 'none',
    },
  });
