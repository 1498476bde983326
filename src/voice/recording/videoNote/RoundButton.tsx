import { StyleSheet } from 'react-native';

import { RECORD_BUTTON_SIZE } from '@/composer/metrics';
import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { type ThemeColorName, theme, useTheme } from '@/ui/theme';

interface RoundButtonProps {
  icon: IconName;
  label: string;
  color?: ThemeColorName;
  onPress: () => void;
}

/** Can be seen on any picture. */
export function RoundButton({ icon, label, color = 'onMedia', onPress }: RoundButtonProps) {
  const { color: colors } = useTheme();
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        // In the dark, only its edge is seen.
        {
          backgroundColor: colors.scrimControl,
          boxShadow: `0 0 0 1px ${colors.onAccentSoft}`,
        },
        pressed && styles.pressed,
      ]}
    >
      <Icon name={icon} size={20} color={color} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    width: RECORD_BUTTON_SIZE,
    height: RECORD_BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
  },
  pressed: { opacity: 0.6 },
});
