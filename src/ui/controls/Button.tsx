/*
 * Renders the labelled button, either filled or as plain text, with an optional icon and a busy
 * state. One ink colour, chosen from the kind, is shared by icon, label and spinner. While busy,
 * the content turns transparent but stays in the layout, and the spinner is laid over it.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Text } from '../text';
import { useThemedStyles, useTheme, type ThemeColorName, type ThemeTokens } from '../theme';
import { Icon, type IconName } from './Icon';

/**
 * The accessible name defaults to the label, so the button keeps its name while the spinner covers
 * the text. Pass another when the label alone says too little.
 */
interface ButtonProps {
  label: string;
  accessibilityLabel?: string;
  onPress?: () => void;
  /** `text` is the quieter one, for the second choice. */
  kind?: 'filled' | 'text';
  icon?: IconName;
  /** Of the label, for `text`. */
  color?: ThemeColorName;
  /** A spinner stands in place of the label, and presses do nothing. */
  busy?: boolean;
  disabled?: boolean;
}

export function Button({
  label,
  accessibilityLabel = label,
  onPress,
  kind = 'filled',
  icon,
  color = 'accent',
  busy = false,
  disabled = false,
}: ButtonProps) {
  // The spinner needs an actual colour value, while Icon and Text take the name of one. Hence the
  // theme is read here besides the styles.
  const theme = useTheme();
  const styles = useThemedStyles(createStyles);
  // A filled button ignores `color`, since its ink has to stand out from the accent ground.
  const ink = kind === 'filled' ? 'onAccent' : color;
  return (
    <Pressable
      role="button"
      accessibilityLabel={accessibilityLabel}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        kind === 'filled' && styles.filled,
        (pressed || (disabled && !busy)) && styles.dimmed,
      ]}
    >
      {busy && <ActivityIndicator color={theme.color[ink]} style={styles.spinner} />}
      <View style={[styles.content, busy && styles.hidden]}>
        {icon && <Icon name={icon} size={20} color={ink} />}
        <Text weight="semibold" color={ink} numberOfLines={2} style={styles.label}>
          {label}
        </Text>
      </View>
    </Pressable>
  );
}

/**
 * Dimming marks a press or a disabled button. A busy one stays at full strength even if it is
 * disabled too, so that the spinner remains easy to see.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    button: {
      minHeight: 48,
      justifyContent: 'center',
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      borderRadius: radius.md,
    },
    filled: { backgroundColor: color.accent },
    dimmed: { opacity: 0.5 },
    spinner: { position: 'absolute', alignSelf: 'center' },
    // Keeps its place, so that the button doesn't change its width.
    content: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.sm,
    },
    hidden: { opacity: 0 },
    label: { flexShrink: 1, textAlign: 'center' },
  });
