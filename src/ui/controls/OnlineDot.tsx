/*
 * Draws a small themed dot, placed absolutely at its parent's bottom end corner.
 */
import { StyleSheet } from 'react-native';

import { PlainView } from '@/platform/PlainView';

import { useThemedStyles, type ThemeTokens } from '../theme';

/** At the corner of the picture it stands with. */
export function OnlineDot() {
  const styles = useThemedStyles(createStyles);
  return <PlainView style={styles.dot} />;
}

/**
 * The border lies within the 14, which leaves 10 of the online colour; -2 pushes the dot out by
 * the border's width.
 */
const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    dot: {
      position: 'absolute',
      end: -2,
      bottom: -2,
      width: 14,
      height: 14,
      borderRadius: radius.full,
      borderWidth: 2,
      borderColor: color.surface,
      backgroundColor: color.online,
    },
  });
