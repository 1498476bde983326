/*
 * Draws a filled disc with a check mark, labelled for screen readers as one image.
 */
import { StyleSheet, View } from 'react-native';

import { useTheme } from '../theme';
import { Icon } from './Icon';

/**
 * The check is 5 smaller than the disc: 15 gives 10 and 18 gives 13, so size must stay above 5.
 */
export function VerifiedBadge({ size = 15 }: { size?: number }) {
  const { color } = useTheme();
  const circle = { width: size, height: size, borderRadius: size / 2 };
  return (
    <View
      role="img"
      accessibilityLabel="Подтверждённый аккаунт"
      style={[styles.disc, circle, { backgroundColor: color.accentBlueFill }]}
    >
      <Icon name="check" size={size - 5} color="onAccent" />
    </View>
  );
}

const styles = StyleSheet.create({ disc: { alignItems: 'center', justifyContent: 'center' } });
