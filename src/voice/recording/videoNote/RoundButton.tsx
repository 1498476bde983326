/*
 * Wraps an icon in an overlay button of the record button's size, with a thin outline drawn as a
 * shadow so that it takes no room in the layout.
 */
import { RECORD_BUTTON_SIZE } from '@/composer/metrics';
import { Icon, type IconName, OverlayButton } from '@/ui/controls';
import { type ThemeColorName, useTheme } from '@/ui/theme';

interface RoundButtonProps {
  icon: IconName;
  label: string;
  /**
   * Tints only the icon; the outline keeps its own colour.
   */
  color?: ThemeColorName;
  onPress: () => void;
}

/** Can be seen on any picture. */
export function RoundButton({ icon, label, color = 'onMedia', onPress }: RoundButtonProps) {
  const { color: colors } = useTheme();
  return (
    <OverlayButton
      label={label}
      size={RECORD_BUTTON_SIZE}
      hitSlop={0}
      onPress={onPress}
      // In the dark, only its edge is seen.
      style={{ boxShadow: `0 0 0 1px ${colors.onAccentSoft}` }}
    >
      <Icon name={icon} size={20} color={color} />
    </OverlayButton>
  );
}
