import { unreadActions } from '@/chats/unread/slice';
import { asListOf } from '@/lib/readers';
import { request } from '@/lib/request';
import { warnBg } from '@/lib/warnBg';
import type { ChatMessages } from '@/messages/chatMessages';
import { followDeletion } from '@/messages/followPreview';
import { asMessage } from '@/messages/readers';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { sessionMark } from '@/session/sameSession';
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { applySideEffects } from './applySideEffects';
import { chatCursor, positionOf } from './cursors';
import { refreshed } from './refreshed';

const TAIL_REFRESH_LIMIT = 50;

/** What the chat held when the page was asked for, and what the page should hold but doesn't. */
const deletedIn = (before: ChatMessages, page: readonly Message[]) => {
  const isWholeChat = page.length < TAIL_REFRESH_LIMIT;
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

const loadNewestPage = async (chatId: number, chatType: ChatType) => {
  const { ok, raw, fields } = await request('getChatHistory', {
    chatId,
    fromMessageId: 0,
    limit: TAIL_REFRESH_LIMIT,
    chatType,
    withoutDeleted: true,
    reactions: true,
  });
  const list = Array.isArray(raw) ? raw : fields.messages;
  const page = asListOf(asMessage)(list);
  if (!ok || !page?.length) return null;
  // A message that can't be read is there all the same.
  return { page, isReadable: page.length === (list as unknown[]).length };
};

/** Catches what no event told of the newest messages: edits, deletions, reactions. Never fails. */
export const refreshTail =
  (chatId: number, chatType: ChatType): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const before = getState().messages.byChat.get(key);
    if (!before?.loaded) return;
    const stillSame = sessionMark(getState);
    const reply = await loadNewestPage(chatId, chatType);
    const chat = getState().messages.byChat.get(key);
    if (!reply || !chat || !stillSame()) return;

    try {
      const { page, isReadable } = reply;
      const news = page.flatMap((message) => {
        const held = chat.entities.get(message.id);
        const current = held ? refreshed(held, message) : message;
        return current === held ? [] : [current];
      });
      if (news.length) dispatch(messagesActions.syncMerged({ chatKey: key, messages: news }));

      const deleted = isReadable ? deletedIn(before, page) : [];
      for (const messageId of deleted) {
        dispatch(messagesActions.deleted({ chatKey: key, messageId }));
        void dispatch(followDeletion({ chatId, chatType, messageId }));
      }
      dispatch(unreadActions.removeMessages(deleted));

      const fresh = page.filter(({ id }) => !chat.entities.has(id));
      await dispatch(applySideEffects({ chatId, chatType }, fresh, chatCursor(before)));
    } catch (error) {
      warnBg('refreshTail', error);
    }
  };
