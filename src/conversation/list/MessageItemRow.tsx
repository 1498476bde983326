/*
 * Turns one item of the message list into the props of a row. What the rows share comes through a
 * context, what is particular to the message comes from the item, and the author and the quoted
 * message are looked up in the store here. Each row subscribes on its own and picks out just the
 * entries it needs, so the row it draws gets finished values.
 */
import { createContext, memo, use } from 'react';

import type { BubbleViews, GrowthHandlers } from '@/bubble/types';
import { isSavedChat } from '@/chats/chatLabels';
import { quotedPreviewText } from '@/messages/labels';
import { canReactTo } from '@/messages/reactions/available';
import { isPersisted } from '@/messages/rights';
import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { selectMyUserId } from '@/session/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import type { MessageActions } from '../actions/useMessageActions';
import { authorName, isOwn, showsAuthor } from '../authors';
import type { MessageItem } from './messageItems';
import { MessageRow } from './MessageRow';

/** What the rows of one list share. */
interface RowScene {
  chat: ChatRef;
  columnWidth: number;
  actions: MessageActions;
  views: BubbleViews;
  growth: GrowthHandlers;
}

export const RowSceneContext = createContext<RowScene | null>(null);

interface MessageItemRowProps {
  item: MessageItem;
  isLastRow: boolean;
}

/** Gathers what one message's row needs, so that a change in the store draws no other row. */
export const MessageItemRow = memo(function MessageItemRow({
  item: { msg, ...place },
  isLastRow,
}: MessageItemRowProps) {
  // The `!` holds only inside the list's provider, for the default is null. `memo` doesn't shield
  // a row from the context: a new scene value draws every row that reads it again.
  const { chat, columnWidth, actions, views, growth } = use(RowSceneContext)!;
  const { chatId, chatType } = chat;
  const ownId = useAppSelector(selectMyUserId);
  const mine = isOwn(msg, chat, ownId);
  const incomingGroup = showsAuthor(msg, chat, ownId);
  // `from` can't be null where it is looked up: `showsAuthor` is true only for a `from` above 0.
  const sender = useAppSelector(({ users }) =>
    incomingGroup ? users.entities.get(msg.from!) : undefined,
  );
  const { quoted, isLoaded } = useQuoted(msg, chat);
  const selecting = actions.selectedIds.length > 0;
  // A message that isn't persisted can neither be selected nor reacted to.
  const selectable = isPersisted(msg);

  return (
    <MessageRow
      {...place}
      msg={msg}
      chatKey={chatKey(chatId, chatType)}
      isLastRow={isLastRow}
      mine={mine}
      selfChat={isSavedChat(chatType, chatId, ownId)}
      incomingGroup={incomingGroup}
      senderName={sender?.name ?? undefined}
      avatarUri={sender?.avatar}
      columnWidth={columnWidth}
      selecting={selecting}
      selected={selecting && actions.selectedIds.includes(msg.id)}
      selectable={selectable}
      active={actions.activeId === msg.id}
      canReact={!selecting && selectable && !msg.system && canReactTo(msg, ownId)}
      quoted={quoted}
      canJumpToQuoted={isLoaded}
      actions={actions.rowActions}
      growth={growth}
      views={views}
    />
  );
});

/**
 * Three outcomes: no reply gives null; a quoted message that isn't loaded, or has no author's
 * name, gives a placeholder that can't be jumped to; otherwise the name and the preview are given
 * and the jump is allowed.
 */
const useQuoted = ({ replyTo }: Message, { chatId, chatType }: ChatRef) => {
  const key = chatKey(chatId, chatType);
  const message = useAppSelector((state) =>
    replyTo ? selectLoadedChat(key)(state).entities.get(replyTo) : undefined,
  );
  const name = useAppSelector((state) => message && authorName(state, message, key));
  if (!replyTo) return { quoted: null, isLoaded: false };
  if (!message || !name) return { quoted: { name: 'Сообщение', preview: '' }, isLoaded: false };
  return { quoted: { name, preview: quotedPreviewText(message) }, isLoaded: true };
};
