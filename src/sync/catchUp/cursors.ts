/** Up to where each chat is known without a gap. */
import { createListeners } from '@/lib/listeners';
import type { ChatMessages } from '@/messages/chatMessages';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';
import type { AppStore } from '@/store/types';

import { doubtAll } from './doubts';

/** Of the chats that may have a gap: whatever they hold beyond it came later. */
const remembered = new Map<ChatKey, number>();
/** Of those, the ones for which this connection hasn't told yet what came before it. */
const behind = new Set<ChatKey>();
const listeners = createListeners();
let connections = 0;

atLogout('cursors', () => {
  remembered.clear();
  behind.clear();
});

/** Where a message stands in its chat, on the scale of Unix seconds; 0 when nobody knows. */
export const positionOf = ({ order, date }: Pick<Message, 'order' | 'date'>) => {
  if (Number.isFinite(order)) return order as number;
  return Number.isFinite(date) ? date : 0;
};

const lastPosition = (messages: readonly Message[]) =>
  messages.reduce((last, message) => Math.max(last, positionOf(message)), 0);

/** The position of the newest message that the server has sent, 0 without one. */
export const chatCursor = ({ entities }: ChatMessages) =>
  lastPosition(entities.values().filter(({ id, follows }) => id > 0 && !follows));

/** Where a sync has to begin. The place is remembered until the server has sent all that follows it. */
export const syncStart = (key: ChatKey, chat: ChatMessages) => {
  const cursor = remembered.get(key) ?? chatCursor(chat);
  if (cursor) remembered.set(key, cursor);
  return cursor;
};

/** Undefined for a chat without a gap. */
export const rememberedCursor = (key: ChatKey) => remembered.get(key);

/** Whether messages that were sent while nobody listened are still missing. */
export const isBehind = (key: ChatKey) => behind.has(key);

export const onCaughtUp = listeners.subscribe;

export const forgetCursor = (key: ChatKey) => {
  remembered.delete(key);
  if (behind.delete(key)) listeners.tell();
};

/** One page of what follows a cursor. */
export interface SyncPage {
  sinceOrder: number;
  messages: Message[];
  hasMore: boolean;
  /** The number of the connection that it came over. */
  connection: number;
}

export const connectionNumber = () => connections;

/**
 * For a page that is about to be stored. Tells whether it may be: once another catch-up has moved the cursor, or
 * begun the chat anew, it would leave a hole.
 */
export const moveCursor = (key: ChatKey, page: SyncPage) => {
  const { sinceOrder, messages, hasMore, connection } = page;
  if (remembered.get(key) !== sinceOrder) return false;
  // An earlier connection knew nothing of the gap before this one.
  if (!hasMore && connection === connections) forgetCursor(key);
  else if (messages.length) remembered.set(key, lastPosition(messages));
  return true;
};

/** For the newest page, which is about to be stored: unless it reaches back to the cursor, something is missing. */
export const closeGap = (
  key: ChatKey,
  chat: ChatMessages,
  { messages, hasMore }: Pick<SyncPage, 'messages' | 'hasMore'>,
) => {
  if (!messages.length) return;
  const cursor = syncStart(key, chat);
  if (!hasMore || messages.some((message) => positionOf(message) <= cursor)) forgetCursor(key);
};

/** For every connect with a token, before any event: what was sent while nobody listened is missing. */
export const rememberCursors = ({ getState, dispatch }: AppStore) => {
  connections += 1;
  for (const [key, chat] of getState().messages.byChat.entries()) {
    const isEmpty = !chatCursor(chat);
    if (!isEmpty && chat.loaded) {
      syncStart(key, chat);
      behind.add(key);
      doubtAll(key, chat.ids);
    }
    // The first page, when it comes, mustn't join what was received before the gap.
    else if (chat.ids.length) dispatch(messagesActions.resetChat({ chatKey: key }));
    // The next message needn't be the chat's first any more.
    else if (chat.loaded && !chat.hasMore) {
      dispatch(messagesActions.historyLoaded({ chatKey: key, messages: [], hasMore: true }));
    }
  }
};
