/*
 * Draws one row of the feed, a post's card with its separators, and estimates the height of such a
 * row beforehand. The estimate and the styles share GAP, so a change to the row's layout has to be
 * made in both. Whatever is common to the rows comes from PostSceneContext.
 */
import { createContext, memo, use } from 'react';
import { StyleSheet, View } from 'react-native';

import { DateSeparator } from '@/bubble/DateSeparator';
import { UnreadSeparator } from '@/bubble/UnreadSeparator';
import type { MessageItem } from '@/conversation/list/messageItems';
import { chatKey } from '@/store/chatKey';
import { theme } from '@/ui/theme';

import type { Landing } from './useLanding';
import { PostCard } from '../posts/PostCard';
import { estimatePostHeight } from '../posts/postHeight';
import type { PostCardActions } from '../posts/usePostActions';

/** What the rows of one feed share. */
interface PostScene {
  channelId: number;
  cardWidth: number;
  commentsOn: boolean;
  /** The post whose menu is open. */
  activeId: number | null;
  actions: PostCardActions;
  landing: Landing;
}

/**
 * There is no default scene: PostRow asserts that one is given and fails when it is drawn outside
 * the provider.
 */
export const PostSceneContext = createContext<PostScene | null>(null);

/**
 * Half of it pads the row above and half below, 4 each, so neighbouring rows stand 8 apart and
 * each row counts 8 in the estimate.
 */
const GAP = 8;
/**
 * An assumed height, used only for estimating. A post of 200 with both separators comes to 8 + 200
 * + 40 + 40 = 288.
 */
const SEPARATOR = 40;

/** How high a row will be that was never drawn. */
export const estimatePostRowHeight = (
  { msg, showDate, showUnread }: MessageItem,
  surroundings: Parameters<typeof estimatePostHeight>[1],
) =>
  GAP +
  estimatePostHeight(msg, surroundings) +
  (showDate ? SEPARATOR : 0) +
  (showUnread ? SEPARATOR : 0);

/** A post's card, with the lines that stand above it. */
export const PostRow = memo(function PostRow({ item }: { item: MessageItem }) {
  const { msg, showDate, showUnread } = item;
  // memo compares the item alone, but a new scene redraws the row all the same. The ids are
  // compared here, so the card itself receives plain yes or no answers.
  const { channelId, cardWidth, commentsOn, activeId, actions, landing } = use(PostSceneContext)!;
  return (
    <View id={`zl-msg-${msg.id}`} style={styles.row}>
      {showDate && <DateSeparator date={msg.date} />}
      {showUnread && <UnreadSeparator />}
      <PostCard
        post={msg}
        chatKey={chatKey(channelId, 'channel')}
        cardWidth={cardWidth}
        commentsOn={commentsOn}
        active={activeId === msg.id}
        isHighlighted={landing.highlightedId === msg.id}
        onHighlightDone={landing.endHighlight}
        actions={actions}
      />
    </View>
  );
});

const styles = StyleSheet.create({
  row: {
    width: '100%',
    maxWidth: theme.layout.content,
    alignSelf: 'center',
    paddingVertical: GAP / 2,
  },
});
