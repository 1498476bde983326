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
}

const readDiff = asOpenRecord({
  ...chatFields,
  messages: asListOf(asMessage),
  hasMore: asFlag,
  resetRequired: asFlag,
});

const diffOf = ({ chatId, chatType }: ChatRef, reply: unknown[]): SyncDiff[] => {
  const diff = reply
    .map(readDiff)
    .find((entry) => entry?.chatId === chatId && entry.chatType === chatType);
  const { messages = [], hasMore, resetRequired = false } = diff ?? {};
  if (hasMore === undefined && !resetRequired) return [];
  const page = { messages, hasMore: !!hasMore, connection: connectionNumber() };
  return [{ chatId, chatType, resetRequired, ...page }];
};

/** Asks for the next page of each chat. There are no diffs for those that the server says nothing about. */
export const requestDiffs = async (chats: readonly SyncCursor[]): Promise<SyncDiff[]> => {
  const { raw } = await request('sync', { chats, limit: SYNC_PAGE_LIMIT });
  return Array.isArray(raw) ? chats.flatMap((chat) => diffOf(chat, raw)) : [];
};
