import { asFlag, asListOf, asOpenRecord } from '@/lib/readers';
import { request } from '@/lib/request';
import { asMessage } from '@/messages/readers';
import { chatFields, type ChatRef } from '@/store/chatKey';

import { connectionNumber, type SyncPage } from './cursors';

const SYNC_PAGE_LIMIT = 100;

interface SyncCursor extends ChatRef {
  sinceOrder: number;
}

/** What directly follows a cursor. */
export interface SyncDiff extends SyncPage, ChatRef {
  /** The server can't tell what follows: the chat has to be loaded anew. */
  resetRequired: boolean;
  /** The server has answered without a word about the chat. */
  isMissing: boolean;
}

const readDiff = asOpenRecord({
  ...chatFields,
  messages: asListOf(asMessage),
  hasMore: asFlag,
  resetRequired: asFlag,
});

const diffOf = ({ chatId, chatType, sinceOrder }: SyncCursor, reply: unknown[]): SyncDiff => {
  const diff = reply
    .map(readDiff)
    .find((entry) => entry?.chatId === chatId && entry.chatType === chatType);
  const { messages = [], hasMore, resetRequired = false } = diff ?? {};
  const isMissing = hasMore === undefined && !resetRequired;
  const follows = resetRequired || !!hasMore;
  const page = { sinceOrder, messages, hasMore: follows, connection: connectionNumber() };
  return { chatId, chatType, resetRequired, isMissing, ...page };
};

/** Asks for the next page of each chat. There are none when no answer comes. */
export const requestDiffs = async (chats: readonly SyncCursor[]): Promise<SyncDiff[]> => {
  const { raw } = await request('sync', { chats, limit: SYNC_PAGE_LIMIT });
  return Array.isArray(raw) ? chats.map((chat) => diffOf(chat, raw)) : [];
};
