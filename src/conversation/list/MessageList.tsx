import { useRef, useState, type Ref } from 'react';
import { StyleSheet, View } from 'react-native';

import type { BubbleViews, MessageListHandle } from '@/bubble/types';
import { videoNoteAttachment } from '@/messages/attachments';
import type { Message } from '@/messages/types';
import { whenShown } from '@/platform/whenShown';
import { useWindowSize } from '@/platform/windowSize';
import { selectMyUserId } from '@/session/selectors';
import type { ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { useExpanded } from '@/ui/layout/breakpoint';
import { InvertedList } from '@/ui/list/InvertedList';
import { useTypeScale } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { MessageActions } from '../actions/useMessageActions';
import { showsAuthor } from '../authors';
import { LoadingChat } from './LoadingChat';
import { MessageItemRow, RowSceneContext } from './MessageItemRow';
import type { MessageItem } from './messageItems';
import { estimateRowHeight } from './rowHeight';
import { useMessageRows } from './useMessageRows';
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

/** Only a video note that grows asks whether it is the last row, and no other is drawn again for that. */
const renderRow = (item: MessageItem, index: number) => (
  <MessageItemRow item={item} isLastRow={index === 0 && videoNoteAttachment(item.msg) !== null} />
);

/** A chat's messages, the newest at the bottom, with everything that scrolls them. */
export function MessageList(props: MessageListProps) {
  const { chat, actions, views, headerBottom, overhang, insetOldest } = props;
  const area = useRef<View>(null);
  const { list, rows } = useMessageRows(chat, props);
  const { columnWidth, setWidth, estimateHeight } = useColumn(chat);
  const growth = useVideoNoteGrowth({ list, area, headerBottom, columnWidth });
  const loading = <LoadingChat chat={chat} />;

  return (
    <View ref={area} style={styles.area} onLayout={whenShown(({ width }) => setWidth(width))}>
      <RowSceneContext value={{ chat, columnWidth, actions, views, growth }}>
        <InvertedList
          {...rows}
          ref={list}
          renderRow={renderRow}
          estimateHeight={estimateHeight}
          insetNewest={theme.space.sm + overhang}
          insetOldest={theme.space.sm + insetOldest}
          empty={loading}
          // Messages that came since the app was opened are there before the history.
          oldestEnd={rows.items.length ? loading : null}
        />
      </RowSceneContext>
    </View>
  );
}

/** The width of the rows, and what follows from it. */
const useColumn = (chat: ChatRef) => {
  const window = useWindowSize();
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

const styles = StyleSheet.create({ area: { flex: 1 } });
