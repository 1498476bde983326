/*
 * Shows the message list with its touch layers and media viewer, and floats two buttons over it:
 * one to the next unread mention, one to the newest message. The list's handle comes from the
 * parent and is shared by the voice jump, the mention button and the button to the newest.
 * Scrolling goes from the list to `useJumpToLatest`, which decides whether its button is visible
 * and what it counts. Both buttons are gone while messages are selected.
 */
import type { RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { HeartLayer } from '@/bubble/touch/HeartLayer';
import { ReplySwipeArea } from '@/bubble/touch/ReplySwipeArea';
import type { MessageListHandle } from '@/bubble/types';
import { pickMentionTarget } from '@/chats/unread/boundary';
import { unreadActions } from '@/chats/unread/slice';
import { warnBg } from '@/lib/warnBg';
import { MediaViewerHost } from '@/media/viewer/MediaViewerHost';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';
import { FrostedButton } from '@/ui/controls';

import { JumpToLatest } from './bars/JumpToLatest';
import { ListButtons } from './bars/ListButtons';
import { useJumpToLatest } from './bars/useJumpToLatest';
import { useVoiceJump } from './bars/useVoiceJump';
import { MessageList, type MessageListProps } from './list/MessageList';
import { useSeenMentions } from './opening/useSeenMentions';

interface MessageAreaProps extends Omit<MessageListProps, 'ref' | 'onScroll'> {
  list: RefObject<MessageListHandle | null>;
}

/** The messages, and the buttons that float over their lower corner. */
export function MessageArea({ list, ...props }: MessageAreaProps) {
  const { chat, actions } = props;
  const key = chatKey(chat.chatId, chat.chatType);
  const { ids, loaded } = useAppSelector(selectLoadedChat(key));
  // Reduced to a boolean, so a change in the number of mentions alone doesn't redraw the area.
  const hasMentions = useAppSelector(({ unread }) => !!unread.refsByChat[key]?.length);
  const latest = useJumpToLatest(ids);
  // While the list isn't mounted the answer is false, which tells the hook that no jump took
  // place.
  useVoiceJump(key, loaded, (messageId) => list.current?.jumpTo(messageId) ?? false);
  const jumpToMention = useJumpToMention(list, chat);
  useSeenMentions(key);
  const isSelecting = actions.selectedIds.length > 0;
  const { left, right } = useSafeAreaInsets();
  // A negative margin lengthens the area: with an overhang of 80 it reaches 80 further down, over
  // the room that the hidden band still takes. With 0 it ends where the band begins.
  const place = { marginBottom: -props.overhang, marginLeft: left, marginRight: right };

  return (
    <View style={[styles.area, place]}>
      <HeartLayer>
        <ReplySwipeArea enabled={actions.activeId === null}>
          <MediaViewerHost>
            <MessageList ref={list} {...props} onScroll={latest.onScroll} />
          </MediaViewerHost>
        </ReplySwipeArea>
      </HeartLayer>
      {!isSelecting && (
        <ListButtons>
          {loaded && hasMentions && (
            <FrostedButton
              name="at-sign"
              color="accent"
              accessibilityLabel="К упоминанию"
              onPress={jumpToMention}
            />
          )}
          {latest.visible && (
            <JumpToLatest count={latest.count} onPress={() => list.current?.scrollToNewest()} />
          )}
        </ListButtons>
      )}
    </View>
  );
}

/** Goes through the unread mentions that are loaded, the oldest first. */
const useJumpToMention = (
  list: RefObject<MessageListHandle | null>,
  { chatId, chatType }: ChatRef,
) => {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  // The state is read at the press, not at the render, so the choice rests on the mentions and
  // messages of that moment.
  return () => {
    const key = chatKey(chatId, chatType);
    const mentions = getState().unread.refsByChat[key];
    if (!mentions) return;
    const target = pickMentionTarget(mentions, selectLoadedChat(key)(getState()).ids);
    // There are mentions, but none among the loaded messages. Nothing is dismissed then, so they
    // stay unread.
    if (!target) {
      warnBg('jumpToMention', 'none of the mentions is loaded');
      return;
    }
    list.current?.jumpTo(target.id);
    // Without this the next press would pick the same mention again, and the button would never
    // get to the one after it.
    dispatch(unreadActions.dismissRef({ chatKey: key, messageId: target.id }));
  };
};

const styles = StyleSheet.create({ area: { flex: 1 } });
