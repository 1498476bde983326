import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

interface NoResultsProps {
  loading: boolean;
  /** In a card, not in the middle of the screen. */
  compact?: boolean;
}

/** In place of the results, while there are none and when there are none. */
export function NoResults({ loading, compact }: NoResultsProps) {
  const { color } = useTheme();
  return (
    <View style={[styles.empty, compact && styles.compact]}>
      {loading ? (
        <ActivityIndicator color={color.accent} />
      ) : (
        <Text muted style={styles.centred}>
          Ничего не найдено
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', paddingTop: 120, paddingHorizontal: theme.space.xl },
  compact: { paddingTop: theme.space.lg, paddingBottom: theme.space.lg },
  centred: { textAlign: 'center' },
});
