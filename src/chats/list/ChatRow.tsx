import { memo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

import { isDeletableChatType, type DeletableChatType } from '@/chats/deletion/rules';
import type { ChatListRow } from '@/chats/selectors/chatRow';
import { isEqual } from '@/lib/isEqual';
import type { ChatKey, ChatType } from '@/store/chatKey';

import { ChatListItem } from './ChatListItem';
import { ChatRowActions, type RowActionsHandle } from './ChatRowActions';

/** All of them are the same for every row; they get what they need to know of the chat. */
export interface ChatRowHandlers {
  onSelect: (chatId: number, chatType: ChatType) => void;
  onLongPress: (
    chatId: number,
    chatType: ChatType,
    muted: boolean,
    pinned: boolean,
    title: string,
  ) => void;
  onTogglePin: (chatId: number, chatType: ChatType, pinned: boolean) => void;
  onToggleMute: (chatId: number, chatType: ChatType, muted: boolean) => void;
  onDelete: (chatId: number, chatType: DeletableChatType, title: string) => void;
  onWillOpen: (key: ChatKey, handle: RowActionsHandle) => void;
  onDidClose: (key: ChatKey) => void;
}

interface ChatRowProps extends ChatRowHandlers {
  row: ChatListRow;
  selected: boolean;
  selectedStyle: StyleProp<ViewStyle>;
}

/** Whether a row may stay as it is drawn: the same handlers, and a chat that looks the same. */
const rowPropsEqual = (previous: ChatRowProps, next: ChatRowProps) => isEqual(previous, next);

/** A chat in the chat list, with what a swipe and a long press offer for it. */
export const ChatRow = memo(function ChatRow({
  row,
  selected,
  selectedStyle,
  onSelect,
  onLongPress,
  onTogglePin,
  onToggleMute,
  onDelete,
  onWillOpen,
  onDidClose,
}: ChatRowProps) {
  const { key, chatId, chatType, title, muted, pinned } = row;
  return (
    <ChatRowActions
      muted={muted}
      pinned={pinned}
      onTogglePin={() => onTogglePin(chatId, chatType, pinned)}
      onToggleMute={() => onToggleMute(chatId, chatType, muted)}
      onDelete={isDeletableChatType(chatType) ? () => onDelete(chatId, chatType, title) : undefined}
      onWillOpen={(handle) => onWillOpen(key, handle)}
      onDidClose={() => onDidClose(key)}
    >
      <ChatListItem
        row={row}
        style={selected && selectedStyle}
        onPress={() => onSelect(chatId, chatType)}
        onLongPress={() => onLongPress(chatId, chatType, muted, pinned, title)}
      />
    </ChatRowActions>
  );
}, rowPropsEqual);
