/*
 * Compares what a loaded chat holds with the newest page of its history, so that changes nobody
 * announced still reach the store. The answer becomes one list of actions: the merged messages,
 * their news outside the chat, and the deletions. The follow-up of each deletion waits until that
 * answer has been handled.
 */
import { unreadActions } from '@/chats/unread/slice';
import type { ChatMessages } from '@/messages/chatMessages';
import { followDeletion } from '@/messages/followPreview';
import { requestHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { chatCursor, positionOf } from './cursors';
import { newsOfMessages } from './newsOfMessages';

/** What the chat held when the page was asked for, and what the page should hold but doesn't. */
const deletedIn = (before: ChatMessages, page: readonly Message[], isWholeChat: boolean) => {
  const ids = new Set(page.map(({ id }) => id));
  // The caller never passes an empty page, for which both minimums would be Infinity.
  const firstId = Math.min(...ids);
  const firstPosition = Math.min(...page.map(positionOf));
  // When older history remains, a page of 40 and 45 says nothing about a held 35, but a held 42
  // counts as deleted, provided its position isn't before the page's first. For a whole chat 35
  // counts too.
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
    const held = () => getState().messages.byChat.get(key);
    // Taken before the request: a message that arrives while it is under way isn't in here, so its
    // absence from the page isn't taken for a deletion.
    const before = held();
    if (!before?.loaded) return;
    let deleted: number[] = [];
    const page = await dispatch(
      load(requestHistory(chatId, chatType), (received) => {
        const chat = held();
        if (!received?.messages.length || !chat) return [];
        const { messages, hasMore, isReadable } = received;
        // Measured against the present chat, so that what an event brought meanwhile isn't news a
        // second time.
        const fresh = messages.filter(({ id }) => !chat.entities.has(id));
        if (isReadable) deleted = deletedIn(before, messages, !hasMore);
        return [
          messagesActions.syncMerged({ chatKey: key, messages }),
          ...newsOfMessages(getState(), { chatId, chatType }, fresh, chatCursor(before)),
          ...deleted.map((messageId) => messagesActions.deleted({ chatKey: key, messageId })),
          unreadActions.removeMessages(deleted),
        ];
      }),
    );
    for (const messageId of deleted) {
      void dispatch(followDeletion({ chatId, chatType, messageId }));
    }
    void dispatch(loadUnknownUsers(page?.messages.map(({ from }) => from) ?? []));
  };
