/*
 * Draws a bare icon in a 40 by 40 box, with a themed background while pressed. The size prop
 * scales only the icon; the box changes only through style, which comes last in the list and so
 * wins over the pressed and disabled styles too.
 */
import { StyleSheet, type StyleProp, type ViewStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';
import { Icon, type IconName } from './Icon';

interface IconButtonProps {
  name: IconName;
  onPress?: () => void;
  size?: number;
  color?: ThemeColorName;
  accessibilityLabel: string;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function IconButton({
  name,
  onPress,
  size = 22,
  color,
  accessibilityLabel,
  disabled = false,
  style,
}: IconButtonProps) {
  const styles = useThemedStyles(createStyles);
  // The slop of 6 on each side widens the touch area from 40 to 52.
  return (
    <Pressable
      role="button"
      accessibilityLabel={accessibilityLabel}
      hitSlop={6}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        pressed && styles.pressed,
        disabled && styles.disabled,
        style,
      ]}
    >
      <Icon name={name} size={size} color={color} />
    </Pressable>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    button: {
      width: 40,
      height: 40,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
    },
    pressed: { backgroundColor: color.overlay },
    disabled: { opacity: 0.4 },
  });
