/*
 * Draws a full-width subscribe button while the parent offers it, then briefly an unseen shield in
 * its place, then nothing. A press only calls onSubscribe; the bar goes when the parent turns
 * isOffered off. That change starts the lingering time, during which the shield catches presses.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';

const LABEL = 'Подписаться';

interface ChannelSubscribeBarProps {
  /** The reader doesn't follow the channel yet. */
  isOffered: boolean;
  onSubscribe: () => void;
}

/** At the lower edge of a channel's screens. */
export function ChannelSubscribeBar({ isOffered, onSubscribe }: ChannelSubscribeBarProps) {
  const styles = useThemedStyles(createStyles);
  const paddingBottom = useBottomSlotPad(theme.space.md);
  // A second press on what has gone would open the comments below.
  const isInTheWay = useLingering(isOffered, DOUBLE_PRESS_MS);
  if (!isInTheWay) return null;
  // Reached only in the lingering time after isOffered has turned false. The view paints nothing,
  // so without collapsable={false} Android could flatten it away, and the second press would fall
  // through to what lies beneath.
  if (!isOffered) return <View collapsable={false} style={styles.shield} />;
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
    shield: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 72 },
  });
