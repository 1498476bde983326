/*
 * Turns a timestamp into a centred pill holding the label that formatDateSeparator gives for it;
 * memo skips a parent's render while the number stays the same.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatDateSeparator } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Over the first message of each day. */
export const DateSeparator = memo(function DateSeparator({ date }: { date: number }) {
  const styles = useThemedStyles(createStyles);
  const label = formatDateSeparator(date);
  // An empty label draws nothing rather than a bare pill. The check comes after the hook, which
  // must run on every render.
  if (!label) return null;
  return (
    <View style={styles.pill}>
      <Text variant="caption" weight="medium" muted>
        {label}
      </Text>
    </View>
  );
});

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    pill: {
      alignSelf: 'center',
      marginVertical: space.sm,
      paddingHorizontal: space.md,
      paddingVertical: space.xs,
      borderRadius: radius.full,
      backgroundColor: color.chip,
    },
  });
