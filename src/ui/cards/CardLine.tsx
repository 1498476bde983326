import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface CardLineProps {
  picture?: ReactNode;
  text?: string;
  /** Smaller, below. */
  detail?: string;
  accessibilityLabel?: string;
  onPress: () => void;
  /** A line above sets it apart from the one before it. */
  divided?: boolean;
  /** It opens something. */
  leads?: boolean;
}

/** A line of a card that can be pressed. */
export function CardLine(props: CardLineProps) {
  const { picture, text, detail, accessibilityLabel, onPress, divided, leads } = props;
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="button"
      accessibilityLabel={accessibilityLabel}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {picture}
      <View style={[styles.line, divided && styles.divided]}>
        <View style={styles.texts}>
          {!!text && (
            <Text
              color={picture ? 'ink' : 'accent'}
              weight={picture ? 'semibold' : 'regular'}
              numberOfLines={picture ? 1 : undefined}
            >
              {text}
            </Text>
          )}
          {!!detail && (
            <Text variant="preview" muted numberOfLines={text && !picture ? 2 : 1}>
              {detail}
            </Text>
          )}
        </View>
        {leads && <Icon name="chevron-right" size={18} color="textMuted" />}
      </View>
    </Pressable>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    line: {
      flex: 1,
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingEnd: space.lg,
      paddingVertical: space.sm,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    texts: { flex: 1, gap: 2 },
  });
