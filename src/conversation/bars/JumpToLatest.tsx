/*
 * A frosted button with a count hanging over its upper right corner. The badge lets touches
 * through, so a tap on it still reaches the button beneath.
 */
import { StyleSheet, View } from 'react-native';

import { Badge, FrostedButton } from '@/ui/controls';

interface JumpToLatestProps {
  count: number;
  onPress: () => void;
}

export const JumpToLatest = ({ count, onPress }: JumpToLatestProps) => (
  <View>
    <FrostedButton
      name="chevron-down"
      color="accent"
      accessibilityLabel="К последнему сообщению"
      onPress={onPress}
    />
    <View pointerEvents="none" style={styles.badge}>
      <Badge count={count} />
    </View>
  </View>
);

const styles = StyleSheet.create({ badge: { position: 'absolute', top: -6, right: -2 } });
