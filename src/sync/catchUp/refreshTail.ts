import { unreadActions } from '@/chats/unread/slice';
import type { ChatMessages } from '@/messages/chatMessages';
import { followDeletion } from '@/messages/followPreview';
import { requestHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { applySideEffects } from './applySideEffects';
import { chatCursor, positionOf } from './cursors';
import { refreshed } from './refreshed';

/** What the chat held when the page was asked for, and what the page should hold but doesn't. */
const deletedIn = (before: ChatMessages, page: readonly Message[], isWholeChat: boolean) => {
  const ids = new Set(page.map(({ id }) => id));
  const firstId = Math.min(...ids);
  const firstPosition = Math.min(...page.map(positionOf));
  return before.entities
    .values()
    .filter((message) => message.id > 0 && !ids.has(message.id))
    .filter(
      (message) => isWholeChat || (message.id > firstId && positionOf(message) >= firstPosition),
    )
    .map(({ id }) => id);
};

/** Catches what no event told of the newest messages: edits, deletions, reactions. */
export const refreshTail =
  (chatId: number, chatType: ChatType): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const before = getState().messages.byChat.get(key);
    if (!before?.loaded) return;
    const reply = await requestHistory(chatId, chatType);
    const chat = getState().messages.byChat.get(key);
    if (!reply?.messages.length || !chat) return;

    const { messages: page, hasMore, isReadable } = reply;
    const news = page.flatMap((message) => {
      const held = chat.entities.get(message.id);
      const current = held ? refreshed(held, message) : message;
      return current === held ? [] : [current];
    });
    if (news.length) dispatch(messagesActions.syncMerged({ chatKey: key, messages: news }));

    const deleted = isReadable ? deletedIn(before, page, !hasMore) : [];
    for (const messageId of deleted) {
      dispatch(messagesActions.deleted({ chatKey: key, messageId }));
      void dispatch(followDeletion({ chatId, chatType, messageId }));
    }
    dispatch(unreadActions.removeMessages(deleted));

    const fresh = page.filter(({ id }) => !chat.entities.has(id));
    await dispatch(applySideEffects({ chatId, chatType }, fresh, chatCursor(before)));
  };
