/*
 * Shows the message of the error it is handed, cut to six lines, above a button that calls
 * `retry`. Its own colours and spacing come from the static `theme` object instead of the
 * `useTheme` hook.
 */
import type { ErrorBoundaryProps } from 'expo-router';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

/** Takes the place of the whole app, its providers too, when a screen can't be drawn. */
export function ErrorScreen({ error, retry }: ErrorBoundaryProps) {
  return (
    <View style={styles.screen}>
      <Text variant="h" weight="bold" style={styles.text}>
        Что-то пошло не так
      </Text>
      <Text muted numberOfLines={6} style={styles.text}>
        {error.message}
      </Text>
      <Button label="Повторить" onPress={() => void retry()} />
    </View>
  );
}

/**
 * Read once, when the module loads, so the styles below don't follow a later switch of theme.
 */
const { color, space } = theme;

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.lg,
    padding: space.xl,
    backgroundColor: color.bg,
  },
  text: { maxWidth: theme.layout.form, textAlign: 'center' },
});
