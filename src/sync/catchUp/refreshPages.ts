/** Catches what no event told of loaded messages: edits, deletions, reactions. */
import { hasGone } from '@/chats/hasGone';
import type { ChatMessages } from '@/messages/chatMessages';
import { messageDeleted } from '@/messages/messageDeleted';
import { HISTORY_PAGE_SIZE, type HistoryPage, requestHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { chatCursor, closeGap, connectionNumber, positionOf } from './cursors';
import { newsOfMessages } from './newsOfMessages';

/** What the chat held before `end` when the page was asked for, and what the page should hold but doesn't. */
const deletedIn = (
  before: ChatMessages,
  { messages, hasMore, isReadable }: HistoryPage,
  end: number,
) => {
  // An empty newest page is more likely a fault than an emptied chat.
  if (!isReadable || (!messages.length && !end)) return [];
  const ids = new Set(messages.map(({ id }) => id));
  const firstId = Math.min(...ids);
  const firstPosition = Math.min(...messages.map(positionOf));
  return before.entities
    .values()
    .filter(({ id }) => id > 0 && !ids.has(id) && (!end || id < end))
    .filter((message) => !hasMore || (message.id > firstId && positionOf(message) >= firstPosition))
    .map(({ id }) => id);
};

/** Compares the page before the message `end`, or the newest one. Gives nothing when it doesn't come. */
const refreshPage =
  ({ chatId, chatType }: ChatRef, end = 0): AppThunk<Promise<HistoryPage | null | undefined>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const held = () => getState().messages.byChat.get(key);
    const before = held();
    if (!before) return null;
    let deleted: number[] = [];
    const page = await dispatch(
      load(requestHistory(chatId, chatType, end), (received, since) => {
        const chat = held();
        if (!received || !chat || hasGone(key, since)) return [];
        const { messages } = received;
        const fresh = messages.filter(({ id }) => !chat.entities.has(id));
        deleted = deletedIn(before, received, end);
        return [
          messagesActions.syncMerged({ chatKey: key, messages }),
          ...newsOfMessages(getState(), { chatId, chatType }, fresh, chatCursor(before)),
        ];
      }),
    );
    for (const messageId of deleted) {
      dispatch(messageDeleted({ chatId, chatType, messageId }));
    }
    void dispatch(loadUnknownUsers(page?.messages.map(({ from }) => from) ?? []));
    return page;
  };

/** Compares the newest page. Tells whether it came. */
export const refreshTail =
  (chatId: number, chatType: ChatType): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    if (!getState().messages.byChat.get(key)?.loaded) return true;
    const page = await dispatch(refreshPage({ chatId, chatType }));
    if (page?.isReadable) closeGap(key, page);
    return !!page;
  };

/**
 * How far back a chat was compared, 0 for to the start, and over which connection: since then, events have
 * told of changes.
 */
const compared = new Map<ChatKey, { end: number; connection: number }>();

/** Compares the loaded messages before the newest page, one page after the other. Tells whether all came. */
export const refreshOlder =
  (chatId: number, chatType: ChatType): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const connection = connectionNumber();
    const sent = () =>
      (getState().messages.byChat.get(key)?.ids ?? []).filter((id) => id > 0).sort((a, b) => a - b);
    const earlier = compared.get(key);
    let end =
      earlier?.connection === connection ? earlier.end : (sent().at(-HISTORY_PAGE_SIZE) ?? 0);
    const moveTo = (first: number) => {
      end = first;
      // Only members hear of changes in a channel or in comments while it is closed.
      if (['user', 'group', 'bot'].includes(chatType)) compared.set(key, { end, connection });
    };
    while (sent()[0] < end) {
      const page = await dispatch(refreshPage({ chatId, chatType }, end));
      // For a new connection, everything is compared anew.
      if (!page || connection !== connectionNumber()) return false;
      const first = Math.min(...page.messages.map(({ id }) => id));
      // A page that leads no further back would come again and again.
      moveTo(page.hasMore && first < end ? first : 0);
    }
    moveTo(0);
    return true;
  };
