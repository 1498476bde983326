/*
 * Draws one slice of a card, so that a long list can look like a single card without holding all
 * its rows in one view. The top slice rounds the upper corners, the bottom one the lower, and a
 * slice without `end` stays square. Each brings the same side padding and width cap, so they line
 * up.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useThemedStyles, type ThemeTokens } from '../theme';
import { useContentCap } from './Screen';

interface CardPartProps {
  /** Of one card that runs through a long list: its rows lie between a top and a bottom. */
  end?: 'top' | 'bottom';
  /**
   * May be left out: an end then still shows its rounded edge, thanks to `minHeight`.
   */
  children?: ReactNode;
}

export function CardPart({ end, children }: CardPartProps) {
  const cap = useContentCap();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.column, cap]}>
      <View style={[styles.part, end && styles[end]]}>{children}</View>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    column: { paddingHorizontal: space.lg },
    part: { backgroundColor: color.surface, overflow: 'hidden' },
    top: {
      minHeight: space.sm,
      borderTopLeftRadius: radius.pill,
      borderTopRightRadius: radius.pill,
    },
    bottom: {
      minHeight: space.sm,
      borderBottomLeftRadius: radius.pill,
      borderBottomRightRadius: radius.pill,
    },
  });
