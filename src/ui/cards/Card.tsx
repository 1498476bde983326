/*
 * Stacks an optional heading, a rounded surface holding the children, and an optional note. The
 * surface clips its children, so the background of a pressed first or last row follows the round
 * corners instead of covering them. Title and note lie outside that surface and are indented from
 * its edges.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { useThemedStyles, type ThemeColorName, type ThemeTokens } from '../theme';

interface CardProps {
  /** Stands above it. */
  title?: string;
  /** Explains it from below, or says what is wrong with what was entered. */
  note?: string;
  /**
   * Changes the colour of the note and nothing else: it is announced politely to screen readers in
   * whatever colour it has.
   */
  noteColor?: ThemeColorName;
  children: ReactNode;
}

/** A group of rows. */
export function Card({ title, note, noteColor = 'textMuted', children }: CardProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View>
      {title && (
        <Text role="heading" variant="caption" weight="semibold" muted style={styles.title}>
          {title}
        </Text>
      )}
      <View style={styles.card}>{children}</View>
      {note && (
        <Text variant="caption" color={noteColor} aria-live="polite" style={styles.note}>
          {note}
        </Text>
      )}
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    title: { marginBottom: space.sm, marginHorizontal: space.lg },
    note: { marginTop: space.sm, marginHorizontal: space.lg },
    card: { borderRadius: radius.pill, backgroundColor: color.surface, overflow: 'hidden' },
  });
