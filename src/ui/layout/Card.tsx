/*
 * Draws a rounded block around its rows, with an optional heading outside it. The heading brings
 * its own side margin, while the block adds none.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';

/** A group of rows; `title` stands above it. */
export function Card({ title, children }: { title?: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View>
      {title && (
        <Text role="heading" variant="caption" weight="semibold" muted style={styles.title}>
          {title}
        </Text>
      )}
      <View style={styles.card}>{children}</View>
    </View>
  );
}

/**
 * `overflow` clips the rows to the rounded corners; without it, a row with its own background
 * would cover them.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    title: { marginBottom: space.sm, marginHorizontal: space.lg },
    card: { borderRadius: radius.pill, backgroundColor: color.surface, overflow: 'hidden' },
  });
