/*
 * Draws a tinted band with a fixed label; it takes no props, so whoever renders it decides where
 * it stands.
 */
import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Over the first unread message. */
export function UnreadSeparator() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.band}>
      <Text variant="caption" weight="medium" color="accent">
        Непрочитанные
      </Text>
    </View>
  );
}

/**
 * Without alignSelf the band follows its parent's alignment, and alignItems centres only the
 * label.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    band: {
      alignItems: 'center',
      marginVertical: space.sm,
      paddingVertical: space.xs,
      backgroundColor: color.accentSoft,
    },
  });
