/*
 * Draws who a profile belongs to in two ways: centred with an avatar, and as a caption over the
 * open photo. Both take the same facts and get the presence line from one hook, so they tell the
 * same about a person. They differ when that line is empty: the first may keep its place, the
 * second leaves it out.
 */
import { StyleSheet, View } from 'react-native';

import { useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';
import { formatLastSeen } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface Who {
  userId: number;
  isOwn: boolean;
  /** Nobody has filled it in yet. */
  isFresh: boolean;
  /**
   * What is shown, which may be a placeholder; on a fresh profile the avatar is therefore given no
   * name.
   */
  name: string;
  photo: string | null;
}

/** Nothing on the own profile, and where nothing is known. */
const usePresence = ({ userId, isOwn }: Who) => {
  // Both selectors run before the check for the own profile, because hooks must be called in the
  // same order in each render.
  const isOnline = useAppSelector(({ presence }) => presence.online.get(userId));
  const lastSeen = useAppSelector(({ presence }) => presence.lastSeen.get(userId));
  if (isOwn) return '';
  // Being online wins over any time last seen.
  return isOnline ? 'в сети' : formatLastSeen(lastSeen);
};

export function ProfileIdentity(who: Who) {
  const { isFresh, name, photo, isOwn } = who;
  // Until there is something to tell, a non-breaking space holds the line open on another's
  // profile, so the name doesn't jump when it comes.
  const presence = usePresence(who);
  return (
    <View style={styles.identity}>
      <Avatar uri={photo} name={isFresh ? null : name} size={96} onAccent />
      <View style={styles.texts}>
        <Text
          variant="h"
          role="heading"
          weight="bold"
          color="onAccent"
          numberOfLines={2}
          style={styles.centred}
        >
          {name}
        </Text>
        {!isOwn && (
          <Text variant="caption" color="onAccentMuted" numberOfLines={1} style={styles.centred}>
            {/* One that is to come has its line already. */}
            {presence || '\u00a0'}
          </Text>
        )}
      </View>
    </View>
  );
}

/** On the open photo. */
export function ProfileCaption(who: Who) {
  const presence = usePresence(who);
  return (
    <View>
      <Text variant="h" weight="bold" color="onMedia" numberOfLines={1}>
        {who.name}
      </Text>
      {presence !== '' && (
        <Text variant="caption" color="onMediaMuted" numberOfLines={1}>
          {presence}
        </Text>
      )}
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  identity: { alignItems: 'center', gap: space.md, paddingHorizontal: space.xl },
  texts: { alignItems: 'center', gap: space.xs },
  centred: { textAlign: 'center' },
});
