/*
 * A small button with one number on it. With a total of 12 and 4 hidden it reads "+4"; with none
 * hidden it shows the people icon and "12". The accessibility label gives the total in both cases.
 */
import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { showsFocus } from '@/platform/showsFocus';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface ShowAllChipProps {
  total: number;
  /** How many can't be seen now; 0 shows the total instead. */
  hidden: number;
  onPress: () => void;
  /**
   * Called only for focus that showsFocus accepts.
   */
  onKeyFocus?: () => void;
}

/** Opens the list of all participants. */
export const ShowAllChip = ({ total, hidden, onPress, onKeyFocus }: ShowAllChipProps) => (
  <Pressable
    role="button"
    accessibilityLabel={`Все участники, ${total}`}
    hitSlop={12}
    onPress={onPress}
    onFocus={(event) => showsFocus(event) && onKeyFocus?.()}
    style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
  >
    {hidden <= 0 && <Icon name="users" size={14} color="onMedia" />}
    <Text variant="caption" weight="bold" color="onMedia">
      {hidden > 0 ? `+${hidden}` : total}
    </Text>
  </Pressable>
);

/**
 * The height of 32 and the slop of 12 above and below make 56 to touch.
 */
const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minWidth: 44,
    height: 32,
    paddingHorizontal: theme.space.md,
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.callTile,
  },
  pressed: { opacity: 0.6 },
});
