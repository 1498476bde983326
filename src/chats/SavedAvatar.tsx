/*
 * Draws a bookmark on an accent-coloured disc, hidden from screen readers. Everything scales with
 * size: the default of 40 gives a radius of 20 and an icon of 22.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/controls';
import { useTheme } from '@/ui/theme';

/** Stands for the chat with oneself. */
export function SavedAvatar({ size = 40 }: { size?: number }) {
  const { color } = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View aria-hidden style={[styles.disc, circle, { backgroundColor: color.accent }]}>
      <Icon name="bookmark" size={Math.round(size * 0.55)} color="onAccent" />
    </View>
  );
}

const styles = StyleSheet.create({ disc: { alignItems: 'center', justifyContent: 'center' } });
