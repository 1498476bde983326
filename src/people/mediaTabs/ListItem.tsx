/*
 * Draws one row of a list so that the rows together look like a single card.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Divider } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

export interface ListItemProps {
  width: number;
  /**
   * A lone row is both first and last, and so gets all four corners rounded.
   */
  isFirst: boolean;
  isLast: boolean;
  children: ReactNode;
}

/** One row of a card that is as long as the list. */
export function ListItem({ width, isFirst, isLast, children }: ListItemProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.card, { width }, isFirst && styles.first, isLast && styles.last]}>
      {!isFirst && <Divider />}
      <View style={styles.content}>{children}</View>
    </View>
  );
}

/**
 * Only the outer rows round their corners; the hidden overflow cuts the content to that shape. The
 * first row has no divider above it.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    card: { alignSelf: 'center', backgroundColor: color.surface, overflow: 'hidden' },
    first: { borderTopLeftRadius: radius.pill, borderTopRightRadius: radius.pill },
    last: { borderBottomLeftRadius: radius.pill, borderBottomRightRadius: radius.pill },
    content: { gap: space.xs, paddingHorizontal: space.lg, paddingVertical: space.md },
  });
