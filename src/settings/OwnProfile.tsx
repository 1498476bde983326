/*
 * Shows the avatar, the name and a line of contacts for the signed-in user. Two effects ask for
 * the username and the user's record when the session or the connection allows it. Neither is
 * awaited: the component renders whatever the store holds at the moment.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { loadMyUsername } from '@/people/handles/requests';
import { presentedProfile } from '@/people/photos/presentedProfile';
import { getUsers } from '@/people/requests';
import { formatAsYouType } from '@/session/phoneNumber';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

/** Who is signed in. The phone number is known only until the app is started anew. */
export function OwnProfile() {
  const dispatch = useAppDispatch();
  const { userId, phase, phone, handle, freshProfile } = useAppSelector(selectAuth);
  const connected = useAppSelector(selectIsConnected);
  // Undefined while nobody is signed in or the record isn't loaded, so the code below must cope
  // without a user.
  const user = useAppSelector(({ users }) =>
    userId === null ? undefined : users.entities.get(userId),
  );

  useEffect(() => {
    // Having a user id isn't enough: in 'phoneRequired' it may be set as well, and nothing is
    // asked for then.
    if (phase === 'authenticated') void dispatch(loadMyUsername());
  }, [phase, dispatch]);

  useEffect(() => {
    // `connected` is a dependency, so the record is asked for again after each reconnection.
    if (connected && userId !== null) void dispatch(getUsers([userId]));
  }, [connected, userId, dispatch]);

  const { name, photo } = presentedProfile(freshProfile, user);
  const subtitle = [phone && formatAsYouType(phone), handle && `@${handle}`].filter(Boolean);
  return (
    <View style={styles.profile}>
      <Avatar
        uri={photo}
        name={user?.name}
        size={96}
        fallbackIcon={freshProfile ? 'user' : undefined}
      />
      <View style={styles.texts}>
        <Text role="heading" size={22} weight="bold" style={styles.centered}>
          {name}
        </Text>
        {subtitle.length > 0 && (
          <Text size={15} muted style={styles.centered}>
            {subtitle.join(' · ')}
          </Text>
        )}
      </View>
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  profile: { alignItems: 'center', gap: space.md, paddingTop: space.xl },
  texts: { gap: space.xs },
  centered: { textAlign: 'center' },
});
