import { isRecord, asId, asOneOf, asRecord, orNull } from '@/lib/readers';
import { chatKey, type ChatKey, type ChatRef, parseChatKey } from '@/store/chatKey';

import type { TimelineItem } from '../types';

/** Groups and channels are left instead. */
export type DeletableChatType = 'user' | 'bot';

/** A chat whose messages are gone up to and including the floor, or all of them when it is null. */
interface DeletedChat {
  id: number;
  type: DeletableChatType;
  floor: number | null;
}

export interface DeletedChatRef extends DeletedChat {
  floor: number;
  /** The chat leaves the list once it is empty. */
  hidden: boolean;
}

const DELETED_CHATS_REQUEST_MAX = 500;

export const isDeletableChatType = (type: unknown): type is DeletableChatType =>
  type === 'user' || type === 'bot';

interface DeletableChatRef extends ChatRef {
  chatType: DeletableChatType;
}

const isDeletable = (ref: ChatRef): ref is DeletableChatRef =>
  isDeletableChatType(ref.chatType) && !!asId(ref.chatId);

export const parseFloor = orNull(asId);

const asDeletion = asRecord({
  chatId: asId,
  chatType: asOneOf<DeletableChatType>('user', 'bot'),
  mid: parseFloor,
});

export const parseChatWasDeleted = (data: unknown): DeletedChat | null => {
  const deletion = asDeletion(data);
  return deletion ? { id: deletion.chatId, type: deletion.chatType, floor: deletion.mid } : null;
};

/** Null for anything but an answer to the question. */
export const parseDeletedChats = (reply: unknown): DeletedChatRef[] | null => {
  if (!isRecord(reply) || reply.status !== true || !Array.isArray(reply.chats)) return null;
  return reply.chats.flatMap((entry) => {
    const deleted = parseChatWasDeleted(entry);
    if (!deleted?.floor) return [];
    return [{ ...deleted, floor: deleted.floor, hidden: entry.hidden === true }];
  });
};

/** The chats held on this device that may have been deleted elsewhere, in portions for one request each. */
export const heldDeletableRefs = (
  items: readonly TimelineItem[],
  messageKeys: readonly ChatKey[],
): DeletableChatRef[][] => {
  const keys = new Set([...items.map(({ id, type }) => chatKey(id, type)), ...messageKeys]);
  const refs = [...keys].map(parseChatKey).filter(isDeletable);
  const portions: DeletableChatRef[][] = [];
  for (let at = 0; at < refs.length; at += DELETED_CHATS_REQUEST_MAX) {
    portions.push(refs.slice(at, at + DELETED_CHATS_REQUEST_MAX));
  }
  return portions;
};

/** Both are numbers of deletions made on this device. */
export const closesOpenChat = (deletion: number | undefined, seen: number) =>
  deletion !== undefined && deletion > seen;
