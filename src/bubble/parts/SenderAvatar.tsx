/*
 * Shows the sender's avatar and opens their profile on a tap, if the sender has a positive id.
 */
import { StyleSheet } from 'react-native';

import { useOpenProfile } from '@/navigation/openFunctions';
import { Pressable } from '@/platform/Pressable';
import { Avatar } from '@/ui/controls';
import { theme } from '@/ui/theme';

import { AVATAR_SIZE } from '../mediaBubbleLayout';

interface SenderAvatarProps {
  uri?: string | null;
  name?: string | null;
  senderId?: number | null;
}

/** Stands beside the last of somebody's messages in a row. */
export function SenderAvatar({ uri, name, senderId }: SenderAvatarProps) {
  const openProfile = useOpenProfile();
  // A missing id becomes 0, and ids of 0 or less disable the press and drop the button role.
  // `openProfile` is thus never called with them.
  const id = senderId ?? 0;
  return (
    <Pressable
      accessibilityRole={id > 0 ? 'button' : undefined}
      accessibilityLabel={name ? `Открыть профиль ${name}` : 'Открыть профиль'}
      disabled={id <= 0}
      hitSlop={8}
      onPress={() => openProfile(id)}
      style={styles.avatar}
    >
      <Avatar uri={uri} name={name} size={AVATAR_SIZE} />
    </Pressable>
  );
}

/**
 * `flex-end` keeps the avatar at the bottom of a bubble that is taller than it.
 */
const styles = StyleSheet.create({
  avatar: { alignSelf: 'flex-end', marginRight: theme.space.xs },
});
