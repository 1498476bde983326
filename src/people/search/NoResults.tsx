import { StyleSheet, View } from 'react-native';

import { LateSpinner } from '@/ui/controls/LateSpinner';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface NoResultsProps {
  loading: boolean;
  /** In a card, not in the middle of the screen. */
  compact?: boolean;
}

/** In place of the results, while there are none and when there are none. */
export function NoResults({ loading, compact }: NoResultsProps) {
  return (
    <View style={[styles.empty, compact && styles.compact]}>
      {loading ? (
        <LateSpinner />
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
