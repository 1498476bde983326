/*
 * Draws the bars over the feed: the voice player and, if the channel has one, the pinned post.
 * useHasBars answers separately whether there is anything to draw, because the feed must know
 * where to leave room before it lays out the bars. A press on the pinned post goes to the
 * landing's goTo.
 */
import { PinnedBar } from '@/conversation/bars/PinnedBar';
import { VoicePlayerBar } from '@/conversation/bars/VoicePlayerBar';
import { quotedPreviewText } from '@/messages/labels';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { setChannelSticky } from '../requests';
import type { Channel } from '../types';
import type { ChannelPlace } from '../useChannel';

/** Whether any of them shows. */
export const useHasBars = (channel?: Channel) => {
  // Yields a boolean, so the feed is redrawn when playback starts or ends and not when one
  // recording follows another.
  const isPlaying = useAppSelector(({ audioPlayback }) => audioPlayback.nowPlaying !== null);
  // The same test as in FeedBars, and the two must agree, or room would be kept for a bar that
  // isn't drawn.
  return isPlaying || !!channel?.stickyPostId;
};

interface FeedBarsProps {
  place: ChannelPlace;
  goTo: (postId: number) => void;
}

/** The player and the pinned post. */
export function FeedBars({ place: { channel, isAdmin }, goTo }: FeedBarsProps) {
  return (
    <>
      <VoicePlayerBar />
      {!!channel?.stickyPostId && (
        <PinnedPost
          channelId={channel.id}
          postId={channel.stickyPostId}
          mayUnpin={isAdmin}
          onPress={goTo}
        />
      )}
    </>
  );
}

interface PinnedPostProps {
  channelId: number;
  postId: number;
  mayUnpin: boolean;
  onPress: (postId: number) => void;
}

function PinnedPost({ channelId, postId, mayUnpin, onPress }: PinnedPostProps) {
  const dispatch = useAppDispatch();
  // Undefined as long as the pinned post lies beyond the loaded pages. The bar then shows a
  // general word as its preview, and a press can still lead to a search by id.
  const post = useAppSelector((state) =>
    selectLoadedChat(chatKey(channelId, 'channel'))(state).entities.get(postId),
  );
  const unpin = () => void dispatch(setChannelSticky(channelId, null));
  return (
    <PinnedBar
      title="Закреплённый пост"
      preview={post ? quotedPreviewText(post) : 'Пост'}
      onPress={() => onPress(postId)}
      onUnpin={mayUnpin ? unpin : undefined}
    />
  );
}
