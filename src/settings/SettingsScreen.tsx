/*
 * Puts the settings tab together: a photo header that tells who is signed in, and below it a
 * column of cards. The profile hook supplies the name, photo and subtitle, which go into both the
 * collapsed and the expanded form of the header. Most cards look after their own state, so this
 * component holds only what the header, the account deletion row and the logout button need. The
 * logout runs through `useOneAtATime`, whose second value keeps the button busy meanwhile.
 */
import Constants from 'expo-constants';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { PhotoCaption } from '@/people/photoHeader/PhotoCaption';
import { ProfileTopBar } from '@/people/photoHeader/ProfileTopBar';
import { PullPhotoHeader } from '@/people/photoHeader/PullPhotoHeader';
import { logout } from '@/session/logout';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, NavRow } from '@/ui/cards';
import { Avatar } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { NavigationRows, SupportRow, useOpenSettings } from './NavigationRows';
import { NotificationSwitches } from './NotificationSwitches';
import { TextSizes } from './TextSizes';
import { ThemeModes } from './ThemeModes';
import { useOwnProfile } from './useOwnProfile';

/**
 * Leaves out the safe area, whose top inset is added where the header is rendered: an inset of 47
 * makes 267.
 */
const HERO_HEIGHT = 220;

/**
 * The Expo config may be absent, and then the line with the version at the bottom is left out.
 */
const version = Constants.expoConfig?.version;

/** The settings tab: who is signed in, and what they can set. */
export function SettingsScreen() {
  const dispatch = useAppDispatch();
  const { top } = useSafeAreaInsets();
  // Null while nobody is signed in, in which case the bar with the edit button isn't pinned, as
  // there is no profile to edit.
  const userId = useAppSelector(selectMyUserId);
  // `initialsOf` is kept apart from `name`, which is what the heading shows. When it is empty, the
  // avatar gets the 'user' icon to fall back on.
  const { name, photo, initialsOf, subtitle, carousel } = useOwnProfile();
  const openSettings = useOpenSettings();
  // The server is told first, which takes a while on a poor connection.
  const [leave, isLeaving] = useOneAtATime(() => dispatch(logout()));

  // The same person is drawn twice, as `collapsedHero` and as `expandedCaption`, so a new detail
  // in the header has to be added to both.
  return (
    <PullPhotoHeader
      {...carousel}
      collapsedFill="bg"
      heroVisible={top + HERO_HEIGHT}
      collapsedHero={
        <View style={styles.hero}>
          <Avatar
            uri={photo}
            name={initialsOf}
            size={96}
            fallbackIcon={initialsOf ? undefined : 'user'}
          />
          <View style={styles.texts}>
            <Text role="heading" size={22} weight="bold" numberOfLines={2} style={styles.centred}>
              {name}
            </Text>
            {!!subtitle && (
              <Text size={15} muted style={styles.centred}>
                {subtitle}
              </Text>
            )}
          </View>
        </View>
      }
      expandedCaption={<PhotoCaption name={name} detail={subtitle} />}
      pinned={
        userId !== null && (
          <ProfileTopBar
            editLabel="Редактировать профиль"
            onEdit={() => openSettings('editProfile')}
          />
        )
      }
    >
      <View style={styles.column}>
        <NavigationRows />
        <NotificationSwitches />
        <Card title="Оформление">
          <ThemeModes />
        </Card>
        <Card title="Размер текста">
          <TextSizes />
        </Card>
        <SupportRow />
        <Card>
          <NavRow
            icon="trash-2"
            label="Удалить аккаунт"
            onPress={() => openSettings('deleteAccount')}
          />
        </Card>
        <Card>
          <Button label="Выйти" kind="text" color="danger" busy={isLeaving} onPress={leave} />
        </Card>
        {version && (
          <Text variant="caption" muted style={styles.centred}>
            v{version}
          </Text>
        )}
      </View>
    </PullPhotoHeader>
  );
}

/**
 * Read once when the module loads, so the styles below hold only spacing and alignment. Colours
 * are chosen by name in the props, such as `muted` and `collapsedFill`.
 */
const { space } = theme;

const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: space.md, paddingHorizontal: space.lg },
  texts: { gap: space.xs },
  centred: { textAlign: 'center' },
  column: { gap: space.xl, paddingHorizontal: space.lg, paddingTop: space.md },
});
