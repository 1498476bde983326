/*
 * Shows the profile of one user: a header with photos or an avatar, the handle, and tabs whose
 * rows the header's list scrolls. An id that can't belong to anyone leads to a plain notice
 * instead. The own profile and those of others share this code, but the own one has no photo
 * carousel, no action tiles and no chat media. The record, the photo history and the stories come
 * separately, so each part has something to show until its data is there.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { MediaViewerHost } from '@/media/viewer/MediaViewerHost';
import { useOpenEditProfile } from '@/navigation/openFunctions';
import { useLeave } from '@/navigation/useLeave';
import { storyList } from '@/people/mediaTabs/storyList';
import {
  firstEnabledTab,
  isChatMediaTab,
  PROFILE_TABS,
  STORY_TAB,
  type ProfileTabKey,
} from '@/people/mediaTabs/tabs';
import { useChatMediaList } from '@/people/mediaTabs/useChatMediaList';
import { PhotoCaption } from '@/people/photoHeader/PhotoCaption';
import { ProfileTopBar } from '@/people/photoHeader/ProfileTopBar';
import { PullPhotoHeader } from '@/people/photoHeader/PullPhotoHeader';
import { presentedProfile } from '@/people/photos/presentedProfile';
import { useProfilePhotoCarousel } from '@/people/photos/useProfilePhotoCarousel';
import { useLinkTo } from '@/people/sharing/useLinkTo';
import { whenShown } from '@/platform/whenShown';
import { useAppSelector } from '@/store/hooks';
import { ActionTiles, FrostedButton, SegmentedTabs } from '@/ui/controls';
import { Identity } from '@/ui/controls/Identity';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { HandleCard } from './HandleCard';
import { usePresenceLine } from './usePresenceLine';
import { useProfileActions } from './useProfileActions';
import { useProfileData, useStories } from './useProfileData';

interface UserProfileViewProps {
  userId: number;
  /** Without its "@"; counts until the user's record brings one. */
  handle?: string;
  /**
   * Together with a missing `onBack` this takes the back button away, here and in the notice.
   */
  embedded?: boolean;
  onBack?: () => void;
}

export function UserProfileView(props: UserProfileViewProps) {
  // Turns away NaN, fractions, zero and negative numbers before any hook of the profile can use
  // them.
  const isValid = Number.isSafeInteger(props.userId) && props.userId > 0;
  if (!isValid) return <NobodyFound {...props} />;
  return (
    <MediaViewerHost>
      <Profile key={props.userId} {...props} />
    </MediaViewerHost>
  );
}

/** The height of a collapsed header below the status bar; the own one has no tiles. */
const HERO_VISIBLE = 316;
/**
 * The inset at the top is added to either height: with an inset of 40 the own header shows 264,
 * another's 356.
 */
const OWN_HERO_VISIBLE = 224;

function Profile({ userId, handle: givenHandle, embedded = false, onBack }: UserProfileViewProps) {
  const { top } = useSafeAreaInsets();
  const cap = useContentCap();
  const goBack = useLeave({ embedded, onBack });
  const openEditor = useOpenEditProfile();
  const isOwn = useAppSelector(({ auth }) => auth.userId === userId);
  // The selector comes before `&&`, so the hook runs in each render. The flag tells about the
  // signed-in account and must not touch the profiles of others.
  const isFresh = useAppSelector(({ auth }) => auth.freshProfile) && isOwn;
  const user = useAppSelector(({ users }) => users.entities.get(userId));
  // The last argument is the name shown until the user's record is in the store.
  const { name, photo } = presentedProfile(isFresh, user, 'Пользователь');
  // An empty handle in the record counts as none: `??` keeps it instead of the given one, and `||`
  // turns it into null, which hides the card.
  const handle = (user?.handle ?? givenHandle) || null;
  const history = useProfileData(userId, isOwn);
  // Gets the photo twice: normalised to show and compare, and raw to find the server's address.
  // Without the right to edit only the list comes back.
  const { photoUris } = useProfilePhotoCarousel({
    targetType: 'user',
    id: userId,
    canEdit: false,
    currentPhoto: normalizeImageUri(photo),
    seedRaw: photo,
    photos: history,
  });
  // The card and the action tiles share these functions, so the link is copied the same way from
  // both.
  const { copyHandle, copyLink, share } = useLinkTo({ kind: 'user', id: userId, handle, name });
  const actions = useProfileActions({ userId, embedded, share, copyLink });
  const { tabs, selected, select, list, setWidth } = useTabs(userId, isOwn);

  // Goes to both the collapsed header and the caption on the open photo, so name and presence
  // agree while one gives way to the other.
  const identity = { name, detail: usePresenceLine(userId, isOwn) };
  return (
    <PullPhotoHeader
      photoUris={isOwn ? NONE : photoUris}
      heroVisible={top + (isOwn ? OWN_HERO_VISIBLE : HERO_VISIBLE)}
      pinned={
        <ProfileTopBar
          editLabel="Изменить профиль"
          onBack={embedded && !onBack ? undefined : goBack}
          onEdit={isOwn ? openEditor : undefined}
        />
      }
      collapsedHero={
        <Identity {...identity} photo={photo} initialsOf={isFresh ? null : name} onAccent />
      }
      expandedCaption={<PhotoCaption {...identity} />}
      tiles={
        !isOwn && (
          <View style={cap}>
            <ActionTiles variant="onAccent" items={actions} />
          </View>
        )
      }
      list={list}
    >
      <View style={[cap, styles.body]}>
        {handle && (
          <View style={styles.card}>
            <HandleCard handle={handle} copyHandle={copyHandle} copyLink={copyLink} />
          </View>
        )}
        <View onLayout={whenShown(({ width }) => setWidth(width - 2 * theme.space.lg))}>
          <SegmentedTabs
            accessibilityLabel="Разделы профиля"
            tabs={tabs}
            selected={selected}
            onSelect={select}
          />
        </View>
        {!tabs.length && (
          <EmptyNote icon="image" text="Общие медиа, файлы и ссылки появятся здесь позже" />
        )}
      </View>
    </PullPhotoHeader>
  );
}

/**
 * Kept outside the component so that the header gets the same array in each render.
 */
const NONE: readonly string[] = [];

/** The tabs of a profile, and the rows of the open one. */
const useTabs = (userId: number, isOwn: boolean) => {
  // What was chosen last, which isn't always what is shown: `selected` below may differ from it.
  const [chosen, select] = useState<ProfileTabKey | undefined>(firstEnabledTab(PROFILE_TABS));
  // Zero until the row of tabs is laid out; then its width less the padding on both sides.
  const [width, setWidth] = useState(0);
  // On another's profile, stories open by themselves only while the media tab is chosen. On the
  // own one they open whatever was chosen, since there are no other tabs.
  const stories = useStories(userId, () =>
    // Whoever has chosen another tab meanwhile stays there.
    select((tab) => (isOwn || tab === 'media' ? STORY_TAB.key : tab)),
  );
  // When the last story goes, its tab goes too. `chosen` is left as it is, so the stories are
  // shown again if new ones come before another tab is picked.
  const isGone = chosen === STORY_TAB.key && !stories.posts.length;
  const selected = isGone ? firstEnabledTab(PROFILE_TABS) : chosen;
  // On the own profile `selected` can name a media tab that isn't offered there, so `isOwn` has to
  // be checked as well.
  const isMediaShown = !isOwn && selected !== undefined && isChatMediaTab(selected);
  // Called even when stories are open, as a hook must be; a null category tells it that no media
  // tab is shown.
  const mediaList = useChatMediaList({
    chatId: userId,
    chatType: 'user',
    category: isMediaShown ? selected : null,
    width,
  });
  const isStoryShown = selected === STORY_TAB.key;
  // Stories come first, and only if there are some. The own profile without stories has no tabs at
  // all, and the note about an empty profile appears.
  return {
    tabs: [...(stories.posts.length ? [STORY_TAB] : []), ...(isOwn ? [] : PROFILE_TABS)],
    selected,
    select,
    list: isStoryShown ? storyList(stories.posts, stories.reactions, width) : mediaList,
    setWidth,
  };
};

/**
 * Has its own background and back button, because the header that would bring them is not drawn
 * here.
 */
function NobodyFound({ embedded, onBack }: UserProfileViewProps) {
  const goBack = useLeave({ embedded, onBack });
  const { top } = useSafeAreaInsets();
  const { color } = useTheme();
  return (
    <View style={[styles.nobody, { backgroundColor: color.bg }]}>
      <Text muted>Пользователь не найден</Text>
      {(!embedded || onBack) && (
        <View style={[styles.back, { top: top + theme.space.sm }]}>
          <FrostedButton
            name="chevron-left"
            iconSize={28}
            accessibilityLabel="Назад"
            onPress={goBack}
          />
        </View>
      )}
    </View>
  );
}

/**
 * The back button lies outside the flow, so the notice stays in the middle of the screen with or
 * without it.
 */
const styles = StyleSheet.create({
  nobody: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  back: { position: 'absolute', left: theme.space.md },
  body: { gap: theme.space.md, paddingVertical: theme.space.lg },
  card: { paddingHorizontal: theme.space.lg },
});
