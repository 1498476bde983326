/*
 * Gives the bars a common look: a themed row at least 48 high with a hairline beneath, and a
 * narrow coloured stripe to put inside it. Both take their colours from the theme hooks.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import {
  theme,
  useTheme,
  useThemedStyles,
  type ThemeColorName,
  type ThemeTokens,
} from '@/ui/theme';

/** One of the thin bars between the header and the messages. */
export function BarFrame({ children }: { children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { left, right } = useSafeAreaInsets();
  // The insets come on top of the usual margin as padding, so the content keeps clear of the
  // system's areas while the background still runs from edge to edge.
  const besideSystemBars = {
    paddingLeft: theme.space.lg + left,
    paddingRight: theme.space.lg + right,
  };
  return <View style={[styles.bar, besideSystemBars]}>{children}</View>;
}

/** Stands beside what a bar is about. */
export function Stripe({ color: name }: { color: ThemeColorName }) {
  const { color } = useTheme();
  return <View style={[stripe, { backgroundColor: color[name] }]} />;
}

/**
 * It has no height of its own: without stretching, a row that centres its items would leave
 * nothing of it to see.
 */
const stripe = { alignSelf: 'stretch', width: 3, borderRadius: 2 } as const;

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingVertical: 6,
      backgroundColor: color.surface,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
  });
