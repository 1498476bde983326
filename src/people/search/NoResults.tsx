import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

/** In place of the results, while there are none and when there are none. */
export function NoResults({ loading }: { loading: boolean }) {
  const { color } = useTheme();
  return (
    <View style={styles.empty}>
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
  centred: { textAlign: 'center' },
});
