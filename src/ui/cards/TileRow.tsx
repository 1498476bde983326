import type { ReactNode } from 'react';
import { StyleSheet, View, type PressableProps } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import type { IconName } from '../controls/Icon';
import { Text } from '../text';
import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';
import { IconTile } from './IconTile';

export interface TileRowProps extends Omit<PressableProps, 'style' | 'children'> {
  icon: IconName;
  label: string;
  color?: ThemeColorName;
  /** What stands at the end. */
  children?: ReactNode;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
}

/** A row of a card: a picture on a tile, a label, and what belongs to it. */
export function TileRow({ icon, label, color, children, divided, ...press }: TileRowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      accessibilityLabel={label}
      {...press}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <IconTile icon={icon} color={color} />
      <View style={[styles.content, divided && styles.divided]}>
        <Text color={color} style={styles.label}>
          {label}
        </Text>
        {children}
      </View>
    </Pressable>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    pressed: { backgroundColor: color.overlay },
    content: {
      flex: 1,
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingVertical: space.sm,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    label: { flex: 1 },
  });
