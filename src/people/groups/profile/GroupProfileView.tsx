/*
 * Puts together a group's profile: a photo header that can be pulled open, action tiles, tabs, and
 * the list of the open tab. Profile reads the group and the user's role from the store and hands
 * everything to PullPhotoHeader, while useTabList supplies either member ids or media rows in one
 * common shape. The members' card is drawn in pieces by several components, which have to agree on
 * who draws its top and its bottom. The width measured at the tab strip flows back into the media
 * list.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { ChatBots } from '@/bots/inChats/ChatBots';
import { useChatBots } from '@/bots/inChats/useChatBots';
import { MediaViewerHost } from '@/media/viewer/MediaViewerHost';
import { useOpenEditor } from '@/navigation/openFunctions';
import { useLeave } from '@/navigation/useLeave';
import type { MediaRow } from '@/people/mediaTabs/rows';
import {
  GROUP_MEMBERS_TAB,
  GROUP_TABS,
  isChatMediaTab,
  type GroupTabKey,
} from '@/people/mediaTabs/tabs';
import { useChatMediaList } from '@/people/mediaTabs/useChatMediaList';
import { PhotoCaption } from '@/people/photoHeader/PhotoCaption';
import { ProfileTopBar } from '@/people/photoHeader/ProfileTopBar';
import { PullPhotoHeader, type HeaderList } from '@/people/photoHeader/PullPhotoHeader';
import { useProfilePhotoCarousel } from '@/people/photos/useProfilePhotoCarousel';
import { whenShown } from '@/platform/whenShown';
import { selectMyUserId } from '@/session/selectors';
import { useAppSelector } from '@/store/hooks';
import { CardPart, PICTURE, PictureRow } from '@/ui/cards';
import { ActionTiles, Avatar, SegmentedTabs } from '@/ui/controls';
import { Identity } from '@/ui/controls/Identity';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { membersLabel } from '@/ui/format/plural';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { loadGroupUsers } from '../memberPages';
import { selectGroupRole } from '../rights';
import { useGroupMembers, useMoreMembers } from '../useGroupMembers';
import { MemberRow } from './MemberRow';
import { useGroupData } from './useGroupData';
import { useGroupTiles } from './useGroupTiles';
import { useMemberMenu } from './useMemberMenu';

interface GroupProfileViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

/**
 * Profile is a component of its own so that its hooks run beneath the viewer's host, not above it.
 */
export function GroupProfileView(props: GroupProfileViewProps) {
  return (
    <MediaViewerHost>
      <Profile {...props} />
    </MediaViewerHost>
  );
}

const HERO_VISIBLE = 316;

function Profile({ roomId, embedded = false, onBack }: GroupProfileViewProps) {
  const cap = useContentCap();
  const goBack = useLeave({ embedded, onBack });
  const openEditor = useOpenEditor();
  // May be missing while the group isn't in the store, so whatever is read from it below needs a
  // fallback.
  const room = useAppSelector(({ chats }) => chats.rooms[roomId]);
  const role = useAppSelector((state) => selectGroupRole(roomId, selectMyUserId(state))(state));
  // The role is null for somebody who is neither owner nor admin. Editing, changing photos and
  // adding members all hang on this one flag.
  const isManager = role !== null;
  // The call of useGroupData inside does two things: it starts loading what the store lacks, and
  // it returns the photos for the carousel.
  const carousel = useProfilePhotoCarousel({
    targetType: 'room',
    id: roomId,
    canEdit: isManager,
    currentPhoto: normalizeImageUri(room?.avatar),
    seedRaw: room?.avatar,
    photos: useGroupData(roomId),
  });
  const tiles = useGroupTiles({ roomId, role, embedded });
  const [tab, selectTab] = useState<GroupTabKey>(GROUP_MEMBERS_TAB);
  // Zero until the strip of tabs has been laid out, then its width less the space on both sides.
  // The media list has to cope with the zero.
  const [width, setWidth] = useState(0);
  const list = useTabList({ roomId, tab, width, isManager });
  const count = useMemberCount(roomId);

  // Shared by the closed and the open header, so both show the same texts. An unknown count gives
  // null, not a label for zero.
  const identity = {
    name: room?.name || 'Группа',
    detail: count === undefined ? null : membersLabel(count),
  };
  return (
    <PullPhotoHeader
      {...carousel}
      heroVisible={HERO_VISIBLE}
      collapsedFill="bg"
      collapsedHero={<Identity {...identity} photo={room?.avatar} />}
      expandedCaption={<PhotoCaption {...identity} />}
      tiles={
        <View style={cap}>
          <ActionTiles items={tiles} />
        </View>
      }
      pinned={
        <ProfileTopBar
          editLabel="Изменить группу"
          onBack={embedded && !onBack ? undefined : goBack}
          onEdit={isManager ? () => openEditor({ screen: 'editGroup', roomId }) : undefined}
        />
      }
      list={list}
    >
      <View
        style={[styles.tabs, cap]}
        onLayout={whenShown((strip) => setWidth(strip.width - 2 * theme.space.lg))}
      >
        <SegmentedTabs
          accessibilityLabel="Разделы группы"
          tabs={[...GROUP_TABS]}
          selected={tab}
          onSelect={selectTab}
        />
      </View>
      {tab === GROUP_MEMBERS_TAB && isManager && (
        <CardPart end="top">
          <PictureRow
            picture={<Avatar size={PICTURE} fallbackIcon="user-plus" />}
            onPress={() => openEditor({ screen: 'addMembers', roomId })}
          >
            <Text color="accent">Добавить участников</Text>
          </PictureRow>
        </CardPart>
      )}
    </PullPhotoHeader>
  );
}

/**
 * The count in the store wins, even when it is 0. Without one the length of the loaded list
 * serves: 100 loaded members give 100. An empty list gives undefined, as it may merely not have
 * come yet.
 */
const useMemberCount = (roomId: number) =>
  useAppSelector(
    ({ chats }) => chats.memberCounts[roomId] ?? (chats.members[roomId]?.length || undefined),
  );

/**
 * A number is a member's user id; anything else is a row of one of the media tabs.
 */
type Row = number | MediaRow;

const keyOf = (row: Row) => (typeof row === 'number' ? String(row) : row.key);

interface TabListOptions {
  roomId: number;
  tab: GroupTabKey;
  width: number;
  isManager: boolean;
}

/** The rows of the open tab. Members are drawn from their ids alone, since there may be thousands. */
const useTabList = ({ roomId, tab, width, isManager }: TabListOptions): HeaderList<Row> => {
  // All hooks run whichever tab is open, since React needs them in the same order at every render.
  // That is why the choice between the lists comes only after them, and why the media list gets
  // the category null on the members' tab.
  const cap = useContentCap();
  const members = useGroupMembers(roomId, loadGroupUsers);
  const hasMore = useAppSelector(({ chats }) => !!chats.membersHasMore[roomId]);
  const loadMore = useMoreMembers(roomId);
  const media = useChatMediaList({
    chatId: roomId,
    chatType: 'group',
    category: isChatMediaTab(tab) ? tab : null,
    width,
  });
  const { bots, ...botActions } = useChatBots('group', roomId, isManager);
  // useMemberMenu returns a new function at every render. MemberRow is memoised, so without a
  // stable one in its place every row would be drawn again with each render here.
  const { openMenu } = useStableFunctions({ openMenu: useMemberMenu(roomId) });
  // A manager has the row for adding members above the list, and that one is the top of the card.
  // The first member must then not round it off a second time.
  const renderRow = (row: Row) =>
    typeof row === 'number' ? (
      <MemberRow roomId={roomId} userId={row} onPress={openMenu} isBelowRow={isManager} />
    ) : (
      row.element
    );

  // Media rows bring their finished element along, so the same keyOf and renderRow serve both
  // kinds of list.
  if (tab !== GROUP_MEMBERS_TAB) return { ...media, keyOf, renderRow };
  // The footer closes the card with its bottom piece even when nothing is loading, so it can't be
  // dropped when hasMore turns false. The bots hang below it and thus show on this tab alone.
  return {
    items: members,
    keyOf,
    renderRow,
    empty: (
      <CardPart end={isManager ? undefined : 'top'}>
        <Text muted style={styles.note}>
          Загрузка участников…
        </Text>
      </CardPart>
    ),
    onNearEnd: loadMore,
    footer: (
      <View>
        <CardPart end="bottom">{hasMore && <Loading />}</CardPart>
        {bots && (
          <View style={[styles.bots, cap]}>
            <ChatBots bots={bots} {...botActions} />
          </View>
        )}
      </View>
    ),
  };
};

function Loading() {
  const { color } = useTheme();
  return <ActivityIndicator color={color.accent} style={styles.loading} />;
}

const { space } = theme;

const styles = StyleSheet.create({
  tabs: { paddingTop: space.md, paddingBottom: space.lg },
  bots: { paddingHorizontal: space.lg, paddingTop: space.xl },
  note: { padding: space.lg, textAlign: 'center' },
  loading: { height: 60 },
});
