/*
 * Draws a bar with a stripe, a title and a preview, and an optional cross at its end. The
 * pressable body and the cross stand side by side rather than one in the other, so unpinning does
 * not also trigger onPress. ChatBars uses it for both pinned and scheduled messages.
 */
import { StyleSheet } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { IconButton } from '@/ui/controls';
import { theme } from '@/ui/theme';

import { BarFrame, Stripe } from './BarFrame';
import { TwoLines } from './TwoLines';

interface PinnedBarProps {
  /**
   * Undefined brings in the default title, which is what a single pinned message relies on.
   */
  title?: string;
  preview: string;
  onPress: () => void;
  /**
   * Left out, there is no cross, as for scheduled messages.
   */
  onUnpin?: () => void;
}

export function PinnedBar({
  title = 'Закреплённое сообщение',
  preview,
  onPress,
  onUnpin,
}: PinnedBarProps) {
  return (
    <BarFrame>
      <Pressable
        role="button"
        onPress={onPress}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <Stripe color="accent" />
        <TwoLines accent title={title} detail={preview} />
      </Pressable>
      {onUnpin && (
        <IconButton
          name="x"
          size={20}
          color="textMuted"
          accessibilityLabel="Открепить"
          onPress={onUnpin}
          style={styles.end}
        />
      )}
    </BarFrame>
  );
}

const styles = StyleSheet.create({
  body: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', gap: theme.space.sm },
  pressed: { opacity: 0.6 },
  // The glyph, not its touch area, lines up with the bar's margin.
  end: { marginRight: -10 },
});
