import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { dismissKeyboard } from '@/platform/typing/keyboard';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

/** Covers everything below it, and takes the touches, until it is known what the user should see. */
export function Splash({ offline = false }: { offline?: boolean }) {
  const { color } = useTheme();
  // The keyboard of the screen beneath would lie above it.
  useEffect(dismissKeyboard, []);
  return (
    <View style={[StyleSheet.absoluteFill, styles.cover, { backgroundColor: color.bg }]}>
      <Text size={34} weight="bold" color="accent">
        Зелори
      </Text>
      <ActivityIndicator color={color.accent} />
      <View accessibilityLiveRegion="polite" style={styles.notice}>
        {offline && <Text muted>Нет связи — подключаемся…</Text>}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  cover: { alignItems: 'center', justifyContent: 'center', gap: theme.space.xl },
  // Keeps its place, so that nothing moves when the text comes.
  notice: { height: 28, paddingHorizontal: theme.space.xl },
});
