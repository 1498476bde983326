/*
 * Shows one muted line centred on the theme's background, with a header above it when there is a
 * way back from an embedded pane.
 */
import { StyleSheet, View } from 'react-native';

import { SettingsPaneHeader } from '../controls/SettingsPaneHeader';
import { Text } from '../text';
import { theme, useTheme } from '../theme';

interface NotBuiltYetProps {
  /**
   * Changes nothing alone: the header also needs `onBack`.
   */
  embedded?: boolean;
  onBack?: () => void;
}

/** Stands in for a screen that hasn't been built. */
export function NotBuiltYet({ embedded, onBack }: NotBuiltYetProps) {
  const { color } = useTheme();
  return (
    <View style={[styles.screen, { backgroundColor: color.bg }]}>
      {embedded && onBack && <SettingsPaneHeader title="" onBack={onBack} />}
      <View style={styles.middle}>
        <Text muted style={styles.text}>
          Этот раздел ещё не готов
        </Text>
      </View>
    </View>
  );
}

/**
 * Made once, as the module loads; the background follows the theme, so it is set at each drawing.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: theme.space.xl },
  text: { textAlign: 'center' },
});
