import { useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

/** Connecting and most cuts are over sooner, and a notice that only flashes would worry people. */
const PATIENCE_MS = 2000;

const useIsOffline = () => {
  const isConnected = useAppSelector(selectIsConnected);
  const [isLasting, setLasting] = useState(false);
  useEffect(() => {
    if (isConnected) return;
    const timer = setTimeout(() => setLasting(true), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      setLasting(false);
    };
  }, [isConnected]);
  return isLasting;
};

/** Says that the list may be out of date. Under the list it moves no row when it comes and goes. */
export function OfflineNotice() {
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  if (!useIsOffline()) return null;
  return (
    <View role="status" style={styles.bar}>
      <ActivityIndicator size="small" color={color.textMuted} />
      <Text variant="caption" muted numberOfLines={1} style={styles.text}>
        Нет связи — подключаемся…
      </Text>
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.sm,
      paddingHorizontal: space.lg,
      paddingVertical: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
      backgroundColor: color.surface,
    },
    text: { flexShrink: 1 },
  });
