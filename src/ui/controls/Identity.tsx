import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { theme } from '../theme';
import { Avatar } from './Avatar';

interface IdentityProps {
  name: string;
  photo?: string | null;
  /** How many belong to it; nothing as long as nobody knows. */
  people: string | null;
}

/** A group or channel, at the top of the screen about it. */
export function Identity({ name, photo, people }: IdentityProps) {
  return (
    <View style={styles.identity}>
      <Avatar uri={photo} name={name} size={96} />
      <View style={styles.texts}>
        <Text role="heading" variant="h" weight="bold" numberOfLines={2} style={styles.centred}>
          {name}
        </Text>
        {/* The line is there from the start, or all above it would jump. */}
        <Text muted>{people ?? '\u00a0'}</Text>
      </View>
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: space.md, paddingHorizontal: space.xl },
  texts: { alignItems: 'center', gap: space.xs },
  centred: { textAlign: 'center' },
});
