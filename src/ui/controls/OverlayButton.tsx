/*
 * Draws a round pressable around the icon it is given. Its colour and radius come from the static
 * theme, not from a hook, so one style sheet, built when the module loads, serves all the buttons.
 */
import type { ReactNode } from 'react';
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { theme } from '../theme';

interface OverlayButtonProps {
  label: string;
  /**
   * Sets width and height before style is applied, so a caller's style can still override them.
   */
  size?: number;
  hitSlop?: number;
  disabled?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /** The icon. */
  children: ReactNode;
}

/** A round button that can be seen on any picture. */
export const OverlayButton = ({
  label,
  size = 44,
  hitSlop = 8,
  disabled,
  onPress,
  style,
  children,
}: OverlayButtonProps) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    hitSlop={hitSlop}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      { width: size, height: size },
      pressed && styles.pressed,
      style,
    ]}
  >
    {children}
  </Pressable>
);

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  pressed: { opacity: 0.6 },
});
