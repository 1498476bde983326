/** Catches what no event told of loaded messages: edits, deletions, reactions. */
import { hasGone } from '@/chats/hasGone';
import type { ChatMessages } from '@/messages/chatMessages';
import { messageDeleted } from '@/messages/messageDeleted';
import { isThere } from '@/messages/readers';
import {
  HISTORY_PAGE_SIZE,
  type HistoryPage,
  loadHistory,
  requestHistory,
} from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import { loadUnknownUsers } from '@/people/requests';
import { chatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import type { AppThunk } from '@/store/types';

import { chatCursor, closeGap, positionOf } from './cursors';
import { doubtsOf } from './doubts';
import { newsOfMessages } from './newsOfMessages';

/** What the chat held before `end` when the page was asked for, and what the page should hold but doesn't. */
const deletedIn = (
  before: ChatMessages,
  { messages, hasMore, isReadable }: HistoryPage,
  end: number,
) => {
  // An empty newest page is more likely a fault than an emptied chat.
  if (!isReadable || (!messages.length && !end)) return [];
  const ids = new Set(messages.filter(isThere).map(({ id }) => id));
  const firstId = Math.min(...messages.map(({ id }) => id));
  const firstPosition = Math.min(...messages.map(positionOf));
  return before.entities
    .values()
    .filter(({ id }) => id > 0 && !ids.has(id) && (!end || id < end))
    .filter(
      (message) => !hasMore || (message.id >= firstId && positionOf(message) >= firstPosition),
    )
    .map(({ id }) => id);
};

/** The oldest first. */
const sentIds = (chat: ChatMessages | undefined) =>
  (chat?.ids ?? []).filter((id) => id > 0).sort((a, b) => a - b);

/** A page that leads no further back than `end`, or is empty, would come again and again. */
const isCovered = (messageId: number, page: HistoryPage, end: number) => {
  const first = Math.min(...page.messages.map(({ id }) => id));
  return !page.hasMore || first <= messageId || first >= (end || Infinity);
};

/**
 * Compares the page before the message `end`, or the newest one. Tells whether asking again would bring nothing
 * else.
 */
const refreshPage =
  ({ chatId, chatType }: ChatRef, end = 0): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const held = () => getState().messages.byChat.get(key);
    const before = held();
    if (!before) return true;
    const doubts = doubtsOf(key);
    const compared = sentIds(before)
      .filter((id) => !end || id < end)
      .slice(-HISTORY_PAGE_SIZE)
      .filter((id) => doubts.delete(id));
    let isTaken = false;
    let deleted: number[] = [];
    const answer = await dispatch(
      load(requestHistory(chatId, chatType, end), ({ page }, since) => {
        const chat = held();
        if (!page || !chat || hasGone(key, since)) return [];
        // When the chat has begun anew meanwhile, the page would leave a hole after it.
        if (end && !chat.entities.has(end)) return [];
        isTaken = true;
        if (!end && page.isReadable) closeGap(key, chat, page);
        const messages = page.messages.filter(isThere);
        const fresh = messages.filter(({ id }) => !chat.entities.has(id));
        deleted = deletedIn(before, page, end);
        return [
          messagesActions.syncMerged({ chatKey: key, messages }),
          ...newsOfMessages(getState(), { chatId, chatType }, fresh, chatCursor(before)),
        ];
      }),
    );
    const { page, decided } = answer ?? { page: null, decided: false };
    const isCompared = (id: number) => (page ? isTaken && isCovered(id, page, end) : decided);
    for (const id of compared) if (!isCompared(id)) doubts.add(id);
    for (const messageId of deleted) {
      dispatch(messageDeleted({ chatId, chatType, messageId }));
    }
    void dispatch(loadUnknownUsers(page?.messages.map(({ from }) => from) ?? []));
    return decided;
  };

/** Compares the newest page. Tells whether asking again would bring nothing else. */
export const refreshTail =
  (chatId: number, chatType: ChatType): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const chat = getState().messages.byChat.get(chatKey(chatId, chatType));
    if (!chat?.loaded) return true;
    const ask = chat.isRefused ? loadHistory(chatId, chatType) : refreshPage({ chatId, chatType });
    return !!(await dispatch(ask));
  };

/** Compares the page on which a message belongs. Tells whether asking again would bring nothing else. */
export const refreshAround =
  ({ messageId, ...chat }: ChatRef & { messageId: number }): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const held = sentIds(getState().messages.byChat.get(chatKey(chat.chatId, chat.chatType)));
    return !!(await dispatch(
      refreshPage(
        chat,
        held.find((id) => id > messageId),
      ),
    ));
  };

/** Compares pages until none of the messages that `near` names is in doubt. Tells whether that worked. */
export const refreshNear =
  (chat: ChatRef, near: () => readonly number[]): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const key = chatKey(chat.chatId, chat.chatType);
    for (;;) {
      const doubts = doubtsOf(key);
      if (!doubts.size) return true;
      const held = sentIds(getState().messages.byChat.get(key));
      const inDoubt = new Set(near().filter((id) => doubts.has(id)));
      const newest = held.findLastIndex((id) => inDoubt.has(id));
      if (newest < 0) return true;
      if (!(await dispatch(refreshPage(chat, held[newest + 1])))) return false;
    }
  };
