import type { ReactNode } from 'react';
import { StyleSheet, View, type PressableProps } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { useThemedStyles, type ThemeTokens } from '../theme';

export interface CardRowProps extends Omit<PressableProps, 'style' | 'children'> {
  /** Stands before the rest. */
  picture?: ReactNode;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
  children: ReactNode;
}

/** What every row of a card that can be pressed has. */
export function CardRow({ picture, divided, children, ...press }: CardRowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable {...press} style={({ pressed }) => [styles.row, pressed && styles.pressed]}>
      {picture}
      <View style={[styles.content, divided && styles.divided]}>{children}</View>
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
  });
