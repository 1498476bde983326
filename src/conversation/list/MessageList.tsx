import { use, useImperativeHandle, useRef, useState, type Ref } from 'react';
import { ActivityIndicator, StyleSheet, useWindowDimensions, View } from 'react-native';

import { OnScreenMessagesContext, rowKeyOf } from '@/bubble/onScreen/registry';
import type { BubbleViews, MessageListHandle } from '@/bubble/types';
import { videoNoteAttachment } from '@/messages/attachments';
import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { whenShown } from '@/platform/whenShown';
import { selectMyUserId } from '@/session/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector, useAppStore } from '@/store/hooks';
import { useExpanded } from '@/ui/layout/breakpoint';
import { TimelineList, type TimelineListHandle } from '@/ui/list/TimelineList';
import { useTypeScale } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import type { MessageActions } from '../actions/useMessageActions';
import { showsAuthor } from '../authors';
import { MessageItemRow, RowSceneContext } from './MessageItemRow';
import { createMessageItems, type MessageItem } from './messageItems';
import { estimateRowHeight } from './rowHeight';
import { useOlderPages } from './useOlderPages';
import { useRevealOnInsert } from './useRevealOnInsert';
import { useSettleAfterDelete } from './useSettleAfterDelete';
import { useVideoNoteGrowth } from './useVideoNoteGrowth';

export interface MessageListProps {
  ref: Ref<MessageListHandle>;
  chat: ChatRef;
  actions: MessageActions;
  views: BubbleViews;
  /** In window coordinates. */
  headerBottom: number;
  /** How far the list reaches beyond its place at the newest end, without moving the messages. */
  overhang: number;
  /** Room beyond the oldest message, so that it can be read under the header. */
  insetOldest: number;
  /** The distance from the newest message. */
  onScroll: (offset: number) => void;
}

const keyOf = ({ msg }: MessageItem) => rowKeyOf(msg);
/** Only a video note that grows asks whether it is the last row, and no other is drawn again for that. */
const renderRow = (item: MessageItem, index: number) => (
  <MessageItemRow item={item} isLastRow={index === 0 && videoNoteAttachment(item.msg) !== null} />
);

/** A chat's messages, the newest at the bottom, with everything that scrolls them. */
export function MessageList({ ref, ...props }: MessageListProps) {
  const { chat, actions, views, headerBottom, overhang, insetOldest } = props;
  const key = chatKey(chat.chatId, chat.chatType);
  const area = useRef<View>(null);
  const list = useRef<TimelineListHandle>(null);
  const [selectItems] = useState(() => createMessageItems(key));
  const items = useAppSelector(selectItems);
  const onScreen = use(OnScreenMessagesContext);
  const loadOlder = useOlderPages(chat);
  const { reveal, isDue } = useRevealOnInsert(list, { count: items.length, newest: items[0]?.msg });
  const deletions = useSettleAfterDelete(list, items.length);
  const { columnWidth, setWidth, estimateHeight } = useColumn(chat);
  const growth = useVideoNoteGrowth({ list, area, headerBottom, columnWidth });
  const { getState } = useAppStore();
  const loading = <Loading chat={chat} />;

  /** On its way to the newest message, the list is as good as there: an album may be higher than a screen. */
  const tellScroll = (offset: number) =>
    props.onScroll(isDue.current || list.current?.isReturning ? 0 : offset);

  const jumpTo = (messageId: number) => {
    const message = selectLoadedChat(key)(getState()).entities.get(messageId);
    return !!message && !!list.current?.scrollToKey(rowKeyOf(message), true);
  };
  useImperativeHandle(ref, () => ({
    jumpTo,
    scrollToNewest: () => list.current?.scrollToOffset(0, true),
    ...deletions,
  }));

  return (
    <View ref={area} style={styles.area} onLayout={whenShown(({ width }) => setWidth(width))}>
      <RowSceneContext value={{ chat, columnWidth, actions, views, growth }}>
        <TimelineList
          ref={list}
          items={items}
          keyOf={keyOf}
          renderRow={renderRow}
          estimateHeight={estimateHeight}
          insetNewest={theme.space.sm + overhang}
          insetOldest={theme.space.sm + insetOldest}
          empty={loading}
          // Messages that came since the app was opened are there before the history.
          oldestEnd={items.length ? loading : null}
          onNearOldest={loadOlder}
          onScroll={tellScroll}
          onContentSizeChange={reveal}
          onHalfVisible={onScreen?.setViewable}
        />
      </RowSceneContext>
    </View>
  );
}

/** The width of the rows, and what follows from it. */
const useColumn = (chat: ChatRef) => {
  const window = useWindowDimensions();
  const [width, setWidth] = useState(window.width);
  const isMobile = !useExpanded();
  const sizes = useTypeScale();
  const ownId = useAppSelector(selectMyUserId);
  const columnWidth = Math.min(width, theme.layout.content);
  const surroundings = {
    columnWidth,
    windowHeight: window.height,
    isMobile,
    sizes,
    showsAuthor: (message: Message) => showsAuthor(message, chat, ownId),
  };
  const estimateHeight = (item: MessageItem) => estimateRowHeight(item, surroundings);
  return { columnWidth, setWidth, estimateHeight };
};

/** A chat without messages shows nothing once that is known. */
function Loading({ chat }: { chat: ChatRef }) {
  const { color } = useTheme();
  const isConnected = useAppSelector(selectIsConnected);
  const { loaded } = useAppSelector(selectLoadedChat(chatKey(chat.chatId, chat.chatType)));
  if (loaded || !isConnected) return null;
  return <ActivityIndicator color={color.accent} style={styles.loading} />;
}

const styles = StyleSheet.create({ area: { flex: 1 }, loading: { marginVertical: 48 } });
