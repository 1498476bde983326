/*
 * Puts one channel's feed on screen and keeps its parts in step. Feed makes the pieces that
 * several parts share, such as the list handle, the landing, the writing state and the capture
 * session, and hands them down to header, bars, posts and band. The landing holds the id of a
 * wanted post. OpenFeed draws nothing: it opens the chat, asks for comment counts and searches for
 * that post, then tells the landing to go there or to give up.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import type { MessageListHandle } from '@/bubble/types';
import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { ChatFrame } from '@/conversation/ChatFrame';
import { useHeaderBottom } from '@/conversation/header/HeaderFrame';
import { useOpenChat } from '@/conversation/opening/useOpenChat';
import { useWriting } from '@/conversation/writing/useWriting';
import { chatKey } from '@/store/chatKey';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { useCaptureSession } from '@/voice/recording/captureSession';
import { VideoNoteCapture } from '@/voice/recording/videoNote/VideoNoteCapture';

import { PostMenu } from '../posts/PostMenu';
import { usePostActions } from '../posts/usePostActions';
import { useChannel } from '../useChannel';
import { FeedArea } from './FeedArea';
import { FeedBand } from './FeedBand';
import { FeedBars, useHasBars } from './FeedBars';
import { FeedHeader } from './FeedHeader';
import { useCommentCounts } from './useCommentCounts';
import { useLanding, type Landing } from './useLanding';
import { usePostJump } from './usePostJump';

interface ChannelFeedViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
  /** Opens the feed at this post. */
  anchorPostId?: number;
}

/** One for each channel: nothing written in one shows up in the next. */
export function ChannelFeedView(props: ChannelFeedViewProps) {
  const { channelId, embedded = false } = props;
  useCloseOnChatDeleted(chatKey(channelId, 'channel'), embedded);
  // The key makes React build Feed anew for another channel, so its states and refs start from
  // their first values. Another anchorPostId in the same channel keeps Feed, and the landing takes
  // up the new anchor by itself.
  return <Feed key={channelId} {...props} />;
}

function Feed({ channelId, embedded = false, onBack, anchorPostId }: ChannelFeedViewProps) {
  const chat = { chatId: channelId, chatType: 'channel' } as const;
  const key = chatKey(channelId, 'channel');
  const list = useRef<MessageListHandle>(null);
  const [headerBottom, setHeaderHeight] = useHeaderBottom();
  // Only ever set to true here, so a feed that was up to date once does not go back to its loading
  // state until it is mounted again. The search in OpenFeed uses the live value instead.
  const [isUpToDate, setUpToDate] = useState(false);
  const place = useChannel(channelId);
  const writing = useWriting(chat);
  const capture = useCaptureSession(key);
  const landing = useLanding(key, list, anchorPostId);
  const { activeId, cardActions, menu } = usePostActions({
    channelId,
    list,
    onEdit: writing.startEdit,
  });
  // Decides who makes room for the header. With bars, they start at headerBottom and the list adds
  // nothing; without them, the list takes the inset. For a header ending at 90 that is 90 and 0,
  // or 0 and 90.
  const hasBars = useHasBars(place.channel);

  return (
    <>
      <OpenFeed channelId={channelId} landing={landing} onUpToDate={() => setUpToDate(true)} />
      <ChatFrame
        isCovered={menu.open !== null}
        header={
          <FeedHeader
            channelId={channelId}
            place={place}
            embedded={embedded}
            onBack={onBack}
            onHeight={setHeaderHeight}
          />
        }
        barsTop={hasBars ? headerBottom : 0}
        bars={<FeedBars place={place} goTo={landing.goTo} />}
        above={
          <>
            {place.role && (
              <VideoNoteCapture
                capture={capture}
                onSent={() => writing.composer.current?.focus()}
              />
            )}
            <PostMenu menu={menu} />
          </>
        }
      >
        <FeedArea
          list={list}
          place={place}
          channelId={channelId}
          landing={landing}
          activeId={activeId}
          actions={cardActions}
          isUpToDate={isUpToDate}
          insetOldest={hasBars ? 0 : headerBottom}
        />
        <FeedBand place={place} chat={chat} writing={writing} capture={capture} />
      </ChatFrame>
    </>
  );
}

/** Where there are no posts, the feed says so. */
const SELF_EVIDENT = ['invalid-target', 'empty-feed'];

interface OpenFeedProps {
  channelId: number;
  landing: Landing;
  onUpToDate: () => void;
}

/** On its own, since each post redraws it. */
function OpenFeed({ channelId, landing, onUpToDate }: OpenFeedProps) {
  const key = chatKey(channelId, 'channel');
  const isUpToDate = useOpenChat({ chatId: channelId, chatType: 'channel' });
  // The parent passes a new arrow function on each render. Through the effect event it stays out
  // of the dependencies, so the effect runs when isUpToDate changes and not on each redraw.
  const tell = useEffectEvent(onUpToDate);
  useEffect(() => {
    if (isUpToDate) tell();
  }, [isUpToDate]);
  useCommentCounts(key);

  const { wantedId, land, stop } = landing;
  const isInFront = useIsFocused();
  const say = useKeyboardSafeSheet();
  usePostJump({
    channelId,
    postId: wantedId,
    isUpToDate,
    onEnd(end) {
      // No search starts while postId is null, hence the assertion. land also sets wantedId to
      // null, so the search is not begun again after a reconnection.
      if (end.kind === 'jump') return land(wantedId!);
      // Comes before the notice and whatever the reason, or wantedId would stay set: the spinner
      // would remain and the next connection would start the same search again.
      stop();
      if (isInFront && !SELF_EVIDENT.includes(end.reason)) say('Ничего не найдено');
    },
  });
  return null;
}
