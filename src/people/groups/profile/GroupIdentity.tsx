/*
 * Shows a group's name and member line in two forms: centred under its picture, or as a caption
 * without one. Both are given finished texts and keep no state, so the caller decides what the
 * member line says, and null leaves it out.
 */
import { StyleSheet, View } from 'react-native';

import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface GroupIdentityProps {
  name: string;
  photo: string | null;
  /** How many there are; nothing as long as nobody knows. */
  members: string | null;
}

export function GroupIdentity({ name, photo, members }: GroupIdentityProps) {
  // The name is passed to the avatar too, besides being the heading. Long names end after two
  // lines, here as in the caption.
  return (
    <View style={styles.identity}>
      <Avatar uri={photo} name={name} size={96} />
      <View style={styles.texts}>
        <Text role="heading" variant="h" weight="bold" numberOfLines={2} style={styles.centred}>
          {name}
        </Text>
        {members && <Text muted>{members}</Text>}
      </View>
    </View>
  );
}

/** On the open photo. */
export function GroupCaption({ name, members }: Omit<GroupIdentityProps, 'photo'>) {
  return (
    <>
      <Text variant="h" weight="bold" color="onMedia" numberOfLines={2}>
        {name}
      </Text>
      {members && <Text color="onMediaMuted">{members}</Text>}
    </>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: space.md, paddingHorizontal: space.xl },
  texts: { alignItems: 'center', gap: space.xs },
  centred: { textAlign: 'center' },
});
