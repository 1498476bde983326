import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

/** Mostly it takes a moment, in which words would only flash. */
const PATIENCE_MS = 400;

export function Connecting({ peerName }: { peerName: string }) {
  const isLate = useHasPassed(PATIENCE_MS);
  if (!isLate) return null;
  return (
    <View style={styles.middle}>
      <Text variant="preview" color="onMedia" numberOfLines={1} style={styles.connecting}>
        {`Соединение с ${peerName}…`}
      </Text>
    </View>
  );
}

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  // Below the avatar that stands in for the picture.
  middle: {
    position: 'absolute',
    top: '50%',
    left: space.xl,
    right: space.xl,
    marginTop: 48 + space.lg,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  connecting: {
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.full,
    overflow: 'hidden',
    backgroundColor: color.scrimControl,
  },
});
