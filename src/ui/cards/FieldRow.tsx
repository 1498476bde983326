import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';

interface FieldRowProps {
  label: string;
  /** A line above sets the row apart from the one before it. */
  divided?: boolean;
  children: ReactNode;
}

/** A row of a form: what is asked for on the left, the field beside it. */
export function FieldRow({ label, divided = false, children }: FieldRowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.row, divided && styles.divided]}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.field}>{children}</View>
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      marginStart: space.lg,
      paddingVertical: space.xs,
      paddingEnd: space.lg,
    },
    divided: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: color.border },
    // A long one takes a little more, rather than a second line.
    label: { minWidth: 120, maxWidth: '50%' },
    field: { flex: 1 },
  });
