import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useContentCap } from '../layout/Screen';
import { useThemedStyles, type ThemeTokens } from '../theme';

interface CardPartProps {
  /** Of one card that runs through a long list: its rows lie between a top and a bottom. */
  end?: 'top' | 'bottom';
  children?: ReactNode;
}

export function CardPart({ end, children }: CardPartProps) {
  const cap = useContentCap();
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.column, cap, end === 'bottom' && styles.ending]}>
      <View style={[styles.part, end && styles[end]]}>{children}</View>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    column: { paddingHorizontal: space.lg },
    part: { backgroundColor: color.surface, overflow: 'hidden' },
    top: {
      paddingTop: space.sm,
      borderTopLeftRadius: radius.pill,
      borderTopRightRadius: radius.pill,
    },
    // It reaches into the room that the last row leaves, whose straight edges would show beside the round corners.
    ending: { marginTop: -space.sm, backgroundColor: color.bg },
    // As high as its corners are round.
    bottom: {
      minHeight: radius.pill,
      borderBottomLeftRadius: radius.pill,
      borderBottomRightRadius: radius.pill,
    },
  });
