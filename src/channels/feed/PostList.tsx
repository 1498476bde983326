/*
 * Turns the loaded messages of a channel into rows of an inverted list and decides what stands
 * there when no rows exist or the oldest is reached. What the rows have in common travels through
 * PostSceneContext, not through renderRow. The list reports back to the landing: a drag stops it,
 * and the rows now prominent tell it whether the wanted post can be seen.
 */
import { useState, type Ref } from 'react';
import { StyleSheet, View } from 'react-native';

import type { MessageListHandle } from '@/bubble/types';
import { LoadingChat } from '@/conversation/list/LoadingChat';
import type { MessageItem } from '@/conversation/list/messageItems';
import { useMessageRows } from '@/conversation/list/useMessageRows';
import { selectChatHasMore, selectLoadedChat } from '@/messages/selectors';
import { whenShown } from '@/platform/whenShown';
import { useWindowSize } from '@/platform/windowSize';
import { chatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { useExpanded } from '@/ui/layout/breakpoint';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { useAboveSlotPad } from '@/ui/layout/slotPads';
import { InvertedList } from '@/ui/list/InvertedList';
import { Text, useTypeScale } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { PostCardActions } from '../posts/usePostActions';
import type { ChannelPlace } from '../useChannel';
import { ChannelCard } from './ChannelCard';
import { hasBand } from './FeedBand';
import { estimatePostRowHeight, PostRow, PostSceneContext } from './PostRow';
import type { Landing } from './useLanding';

export interface PostListProps {
  ref: Ref<MessageListHandle>;
  channelId: number;
  place: ChannelPlace;
  landing: Landing;
  /** The post whose menu is open. */
  activeId: number | null;
  actions: PostCardActions;
  /** The newest posts have come since the feed was opened. */
  isUpToDate: boolean;
  /** Room beyond the oldest post, so that it can be read under the header. */
  insetOldest: number;
  /** The distance from the newest post. */
  onScroll: (offset: number) => void;
}

const WIDEST_CARD = 640;

/**
 * Stands outside the component so that it is the same function on every render; whatever varies
 * reaches the rows through the context.
 */
const renderRow = (item: MessageItem) => <PostRow item={item} />;

/** A channel's posts, the newest at the bottom. */
export function PostList(props: PostListProps) {
  const { channelId, place, landing, activeId, actions, isUpToDate, insetOldest } = props;
  const chat = { chatId: channelId, chatType: 'channel' } as const;
  const { list, rows } = useMessageRows(chat, props);
  const { cardWidth, setWidth, estimateHeight } = useCards();
  const key = chatKey(channelId, 'channel');
  const hasMore = useAppSelector(selectChatHasMore(key));
  // A feed that is loaded anew is empty for a moment.
  const isLoading = useAppSelector((state) => !isUpToDate || !selectLoadedChat(key)(state).loaded);
  // Rows read this from the context, so a change of the open menu or the highlight reaches them
  // though their items stay the same. Comments count as allowed until the channel is loaded, since
  // only an explicit false turns them off.
  const scene = {
    channelId,
    cardWidth,
    commentsOn: place.channel?.commentsAllowed !== false,
    activeId,
    actions,
    landing,
  };
  // Has two possible places: over the note of an empty feed, or beyond the oldest post once
  // hasMore is false. The loading view takes either place while posts are still to come. A missing
  // channel goes before both, or it might seem to load for ever.
  const card = <ChannelCard channelId={channelId} place={place} />;
  const loading = <LoadingChat chat={chat} />;

  return (
    <View style={styles.area} onLayout={whenShown(({ width }) => setWidth(width))}>
      <PostSceneContext value={scene}>
        <InvertedList
          {...rows}
          ref={list}
          renderRow={renderRow}
          estimateHeight={estimateHeight}
          insetNewest={useAboveSlotPad(theme.space.sm, hasBand(place))}
          insetOldest={theme.space.sm + insetOldest}
          empty={place.isMissing ? NO_CHANNEL : isLoading ? loading : <NoPosts>{card}</NoPosts>}
          // Where the channel begins.
          oldestEnd={rows.items.length ? (hasMore ? loading : card) : null}
          onDragStart={landing.stop}
          onProminent={landing.setProminent}
        />
      </PostSceneContext>
    </View>
  );
}

/** How wide the cards are, and what follows from it. */
const useCards = () => {
  const window = useWindowSize();
  // The window's width serves for the first render, before the layout is known. The measured width
  // then replaces it, which matters where the feed fills only part of the window.
  const [width, setWidth] = useState(window.width);
  // Leaves a margin on both sides up to the widest card. Were the margin 12, a width of 400 would
  // give 376, and a width of 1000 would give 640 and not 976.
  const cardWidth = Math.min(width - 2 * theme.space.md, WIDEST_CARD);
  // Gathered during render because hooks may not be called from estimateHeight, which the list
  // calls item by item. It holds the same cardWidth that the rows are drawn with, so estimate and
  // card go by one width.
  const surroundings = {
    cardWidth,
    windowHeight: window.height,
    isMobile: !useExpanded(),
    sizes: useTypeScale(),
  };
  const estimateHeight = (item: MessageItem) => estimatePostRowHeight(item, surroundings);
  return { cardWidth, setWidth, estimateHeight };
};

const NO_CHANNEL = <EmptyNote icon="radio" text="Канал не найден" />;

const NoPosts = ({ children }: { children: React.ReactNode }) => (
  <View style={styles.empty}>
    {children}
    <Text muted>Пока нет постов</Text>
  </View>
);

const styles = StyleSheet.create({
  area: { flex: 1 },
  empty: { alignItems: 'center', gap: theme.space.lg },
});
