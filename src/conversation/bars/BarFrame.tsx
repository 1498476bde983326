import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useTheme, useThemedStyles, type ThemeColorName, type ThemeTokens } from '@/ui/theme';

/** One of the thin bars between the header and the messages. */
export function BarFrame({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return <View style={styles.bar}>{children}</View>;
}

/** Stands beside what a bar is about. */
export function Stripe({ color: name }: { color: ThemeColorName }) {
  const { color } = useTheme();
  return <View style={[stripe, { backgroundColor: color[name] }]} />;
}

const stripe = { alignSelf: 'stretch', width: 3, borderRadius: 2 } as const;

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingHorizontal: space.lg,
      paddingVertical: 6,
      backgroundColor: color.surface,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
  });
