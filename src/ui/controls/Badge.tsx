/*
 * Shows a count in a small pill, filled with blue or, when muted, with a quiet chip colour. The
 * text comes from `unreadBadgeText`, which also decides whether there is a badge at all.
 */
import { StyleSheet } from 'react-native';

import { PlainView } from '@/platform/PlainView';

import { unreadBadgeText } from '../format/shortTexts';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';

export function Badge({ count, muted = false }: { count: number; muted?: boolean }) {
  const styles = useThemedStyles(createStyles);
  const text = unreadBadgeText(count);
  if (text === null) return null;
  return (
    <PlainView style={[styles.badge, muted && styles.muted]}>
      <Text variant="caption" weight="medium" color={muted ? 'textMuted' : 'onAccent'}>
        {text}
      </Text>
    </PlainView>
  );
}

/**
 * With 6 of padding on each side, text up to 8 wide keeps the badge a 20 by 20 circle; wider text
 * stretches it into a pill.
 */
const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    badge: {
      minWidth: 20,
      height: 20,
      paddingHorizontal: 6,
      borderRadius: radius.full,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accentBlueFill,
    },
    muted: { backgroundColor: color.chip },
  });
