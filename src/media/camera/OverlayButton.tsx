/*
 * Draws a round icon button on a translucent disc, with press feedback and room for a caller's own
 * style.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Ionicon, type IoniconName } from '@/ui/controls';
import { theme } from '@/ui/theme';

interface OverlayButtonProps {
  icon: IoniconName;
  /**
   * Only for screen readers, as the button itself shows no text.
   */
  label: string;
  onPress: () => void;
  disabled?: boolean;
  /**
   * Applied last, so it wins over the round shape and over the dimming while pressed.
   */
  style?: StyleProp<ViewStyle>;
}

/** A round button that can be seen on any picture. */
export const OverlayButton = ({ icon, label, onPress, disabled, style }: OverlayButtonProps) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    hitSlop={8}
    disabled={disabled}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed, style]}
  >
    <Ionicon name={icon} size={24} color="onMedia" />
  </Pressable>
);

/**
 * With the `hitSlop` of 8 on each side, the 44 wide disc answers touches across 60.
 */
const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  pressed: { opacity: 0.6 },
});
