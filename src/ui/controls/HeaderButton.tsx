/*
 * Draws a header action as a text label that can give way to a spinner. While busy, presses are
 * blocked and the label stays laid out but invisible, so the button keeps its width and its
 * neighbours don't shift.
 */
import { ActivityIndicator, StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useTheme } from '../theme';

interface HeaderButtonProps {
  label: string;
  accessibilityLabel?: string;
  onPress: () => void;
  disabled?: boolean;
  /** What it began is under way: a spinner stands in its place. */
  busy?: boolean;
}

/** What a screen's or pane's header offers to do, in words: "Готово", "Создать". */
export function HeaderButton(props: HeaderButtonProps) {
  // The spoken label falls back to the visible one, so it must be destructured after it. Only
  // disabled mutes the text colour; busy alone blocks presses without that.
  const { label, accessibilityLabel = label, onPress, disabled = false, busy = false } = props;
  const { color } = useTheme();
  return (
    <Pressable
      role="button"
      accessibilityLabel={accessibilityLabel}
      aria-busy={busy}
      disabled={disabled || busy}
      hitSlop={12}
      onPress={onPress}
      style={({ pressed }) => [styles.button, pressed && styles.dimmed]}
    >
      {busy && <ActivityIndicator size="small" color={color.accent} style={styles.spinner} />}
      <Text
        weight="semibold"
        color={disabled ? 'textMuted' : 'accent'}
        numberOfLines={1}
        style={busy && styles.hidden}
      >
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 40, justifyContent: 'center', paddingHorizontal: 4 },
  dimmed: { opacity: 0.5 },
  spinner: { position: 'absolute', alignSelf: 'center' },
  hidden: { opacity: 0 },
});
