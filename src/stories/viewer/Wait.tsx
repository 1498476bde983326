import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { theme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

const SHOWS_MS = 300;

/** Over a story that is on its way. What comes soon shouldn't flicker. */
export const Wait = () => (
  <View style={styles.wait}>
    {useHasPassed(SHOWS_MS) && <ActivityIndicator size="large" color={theme.color.onMedia} />}
  </View>
);

const styles = StyleSheet.create({
  wait: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
