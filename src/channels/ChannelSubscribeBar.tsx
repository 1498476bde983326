import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

const LABEL = 'Подписаться';

/** At the lower edge of a channel's screens, for readers who don't follow it yet. */
export function ChannelSubscribeBar({ onSubscribe }: { onSubscribe: () => void }) {
  const styles = useThemedStyles(createStyles);
  const paddingBottom = useBottomSlotPad(theme.space.md);
  return (
    <Pressable
      role="button"
      accessibilityLabel={LABEL}
      onPress={onSubscribe}
      style={({ pressed }) => [styles.bar, { paddingBottom }, pressed && styles.pressed]}
    >
      <Text size={16} weight="semibold" color="onAccent">
        {LABEL}
      </Text>
    </Pressable>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      alignItems: 'center',
      paddingTop: space.md,
      backgroundColor: color.accent,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
    },
    pressed: { opacity: 0.85 },
  });
