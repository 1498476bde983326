import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { theme } from '../theme';
import { Avatar, type AvatarProps } from './Avatar';
import { VerifiedBadge } from './VerifiedBadge';

interface IdentityProps extends Pick<AvatarProps, 'onAccent' | 'fallbackIcon'> {
  name: string;
  photo?: string | null;
  /** Gives the initials where it isn't the name. */
  initialsOf?: string | null;
  isVerified?: boolean;
  /** Null as long as it isn't known: the line is there from the start, or all above it would jump. */
  detail?: string | null;
}

/** Whom or what a screen is about, at its top. */
export function Identity(props: IdentityProps) {
  const { name, photo, initialsOf = name, isVerified, detail, onAccent, fallbackIcon } = props;
  return (
    <View style={styles.identity}>
      <Avatar
        uri={photo}
        name={initialsOf}
        size={96}
        onAccent={onAccent}
        fallbackIcon={fallbackIcon}
      />
      <View style={styles.texts}>
        <View style={styles.name}>
          <Text
            role="heading"
            variant="h"
            weight="bold"
            color={onAccent ? 'onAccent' : 'ink'}
            numberOfLines={2}
            style={styles.centred}
          >
            {name}
          </Text>
          {isVerified && <VerifiedBadge size={18} />}
        </View>
        {detail !== undefined && (
          <Text color={onAccent ? 'onAccentMuted' : 'textMuted'} style={styles.centred}>
            {detail || '\u00a0'}
          </Text>
        )}
      </View>
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: space.md, paddingHorizontal: space.xl },
  texts: { alignItems: 'center', gap: space.xs },
  name: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  centred: { flexShrink: 1, textAlign: 'center' },
});
