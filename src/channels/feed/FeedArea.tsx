/*
 * Stacks the post list, the spinner of a running search and the button back to the newest post.
 * The list reports its scroll offset to useJumpToLatest, whose result decides whether the button
 * shows and with what count. Jumps go the other way, through the list handle, both for the button
 * and for the voice player.
 */
import type { RefObject } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { HeartLayer } from '@/bubble/touch/HeartLayer';
import type { MessageListHandle } from '@/bubble/types';
import { JumpToLatest } from '@/conversation/bars/JumpToLatest';
import { ListButtons } from '@/conversation/bars/ListButtons';
import { useJumpToLatest } from '@/conversation/bars/useJumpToLatest';
import { useVoiceJump } from '@/conversation/bars/useVoiceJump';
import { MediaViewerHost } from '@/media/viewer/MediaViewerHost';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { theme, useTheme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import { PostList, type PostListProps } from './PostList';

/**
 * FeedArea fills in ref and onScroll itself. The handle comes in under the name list, because it
 * is also needed here for jumping and not just for passing on.
 */
interface FeedAreaProps extends Omit<PostListProps, 'ref' | 'onScroll'> {
  list: RefObject<MessageListHandle | null>;
}

/** The posts, and the button that floats over their lower corner. */
export function FeedArea({ list, ...props }: FeedAreaProps) {
  const { channelId, landing } = props;
  const key = chatKey(channelId, 'channel');
  const { ids, loaded } = useAppSelector(selectLoadedChat(key));
  const latest = useJumpToLatest(ids);
  // While no list is mounted there is no handle, and the answer is false: no jump took place.
  useVoiceJump(key, loaded, (postId) => list.current?.jumpTo(postId) ?? false);
  const isConnected = useAppSelector(selectIsConnected);
  const { left, right } = useSafeAreaInsets();
  const returnToLatest = () => {
    // Must come along with the scroll: a landing that is still under way jumps to its post again
    // every 250 ms and would pull the reader back up.
    landing.stop();
    list.current?.scrollToNewest();
  };
  return (
    <View style={[styles.area, { marginLeft: left, marginRight: right }]}>
      <HeartLayer>
        <MediaViewerHost>
          <PostList ref={list} {...props} onScroll={latest.onScroll} />
        </MediaViewerHost>
      </HeartLayer>
      {landing.wantedId !== null && loaded && isConnected && <Searching />}
      <ListButtons>
        {latest.visible && <JumpToLatest count={latest.count} onPress={returnToLatest} />}
      </ListButtons>
    </View>
  );
}

/** The wanted post may lie months back. */
function Searching() {
  const { color } = useTheme();
  const isLate = useHasPassed(PATIENCE_MS);
  if (!isLate) return null;
  return (
    <View style={styles.searching}>
      <View style={[styles.disc, { backgroundColor: color.surface, borderColor: color.border }]}>
        <ActivityIndicator color={color.accent} />
      </View>
    </View>
  );
}

/**
 * Searching is mounted only while a post is wanted, so a search that ends within this time never
 * flashes a spinner. The constant may stand below its use, since it is read on render, after the
 * module has run.
 */
const PATIENCE_MS = 200;

/**
 * The searching layer covers the whole area, so it lets touches through; otherwise the posts could
 * not be scrolled during a search, and scrolling is what calls it off.
 */
const styles = StyleSheet.create({
  area: { flex: 1 },
  searching: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  disc: {
    borderWidth: StyleSheet.hairlineWidth,
    padding: theme.space.md,
    borderRadius: theme.radius.full,
    boxShadow: '0 1px 6px rgba(0,0,0,0.16)',
  },
});
