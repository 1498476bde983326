/*
 * Wraps a Pressable into an accent-coloured circle whose content the caller supplies. The label
 * serves as the accessible name and isn't drawn. The caller's style comes last in the list, so it
 * can override the size, the colour and the dimming.
 */
import { type PressableProps, StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { theme } from '../theme';

interface AccentButtonProps extends Omit<PressableProps, 'role' | 'accessibilityLabel' | 'style'> {
  label: string;
  size?: number;
  /**
   * Left out, it follows `disabled`. A default replaces only undefined, so false or null keeps a
   * disabled button at full strength, and true dims one that can still be pressed.
   */
  isDimmed?: boolean | null;
  style?: StyleProp<ViewStyle>;
}

/** The round button for the one thing that is done most, such as sending; its icon is `onAccent`. */
export const AccentButton = ({
  label,
  size = 40,
  disabled,
  isDimmed = disabled,
  style,
  ...press
}: AccentButtonProps) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    disabled={disabled}
    {...press}
    style={({ pressed }) => [
      styles.button,
      { width: size, height: size },
      pressed && styles.pressed,
      isDimmed && styles.dimmed,
      style,
    ]}
  />
);

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.accent,
  },
  pressed: { opacity: 0.8 },
  dimmed: { opacity: 0.5 },
});
