/*
 * Renders a radio group in which the user picks the size of the app's text. The level in force and
 * its setter both come from `useTextSize`, so the component keeps no state of its own: a press
 * passes the row's level to `setLevel`, and the row whose level equals the current one gets the
 * check mark.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text, useTextSize, type TextSizeLevel } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Each label shows its size, so the one in force must not change it. */
const LEVELS: { level: TextSizeLevel; label: string; fontSize: number }[] = [
  { level: 'normal', label: 'Обычный', fontSize: 16 },
  { level: 'large', label: 'Крупный', fontSize: 20 },
  { level: 'xlarge', label: 'Очень крупный', fontSize: 24 },
];

export function TextSizes() {
  const styles = useThemedStyles(createStyles);
  const { level: chosen, setLevel } = useTextSize();
  return (
    <View role="radiogroup">
      {LEVELS.map(({ level, label, fontSize }, index) => (
        <Pressable
          key={level}
          role="radio"
          aria-checked={level === chosen}
          onPress={() => setLevel(level)}
          style={({ pressed }) => [styles.row, pressed && styles.pressed]}
        >
          <View style={[styles.content, index > 0 && styles.divided]}>
            <Text numberOfLines={1} adjustsFontSizeToFit style={[styles.label, { fontSize }]}>
              {label}
            </Text>
            {level === chosen && <Icon name="check" size={22} color="accent" />}
          </View>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * The hairline belongs to `content`, not to `row`, so it begins after the row's start padding
 * while the pressed tint fills the whole width. `flex: 1` on the label pushes the check mark to
 * the far edge.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    content: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    label: { flex: 1 },
  });
