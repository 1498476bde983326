/** What the cache keeps on the device, and how it is read back: whatever doesn't fit is left out. */
import { asItems, asPreview, readTimeline } from '@/chats/readers';
import type { Bot, ChatPreview, Room, TimelineChannel, TimelineItem } from '@/chats/types';
import {
  asAnyRecord,
  asId,
  asJsonOf,
  asListOf,
  asMapOf,
  asNumber,
  asRecord,
  asText,
  type Reader,
} from '@/lib/readers';
import { userKey } from '@/lib/userStorage';
import { asMessages } from '@/messages/readers';
import type { Message } from '@/messages/types';
import type { User } from '@/people/types';
import type { ChatKey } from '@/store/chatKey';

export const CACHE_VERSION = 1;
export const MAX_CACHED_CHATS = 30;
export const TAIL_LIMIT = 50;

/** All keys of the cache begin with it, those of other users and versions too. */
export const KEY_PREFIX = 'chatcache:';

export const indexKey = (userId: number) => userKey('chatCache', userId, 'index');
export const tailKey = (userId: number, chatKey: ChatKey) =>
  userKey('chatCache', userId, `tail:${chatKey}`);

type ByKey<T> = Partial<Record<ChatKey, T>>;
type ById<T> = Partial<Record<number, T>>;

export interface CacheIndex {
  v: number;
  userId: number;
  /** Unix milliseconds. */
  savedAt: number;
  items: TimelineItem[];
  rooms: ById<Room>;
  channels: ById<TimelineChannel>;
  bots: ById<Bot>;
  previews: ByKey<ChatPreview>;
  users: ById<User>;
  unreadByChat: ByKey<number[]>;
  mutedKeys: ChatKey[];
  pinnedKeys: ChatKey[];
  /** The chats whose newest messages are kept, each under a key of its own. */
  tailKeys: ChatKey[];
}

export type CacheTail = Message[];

const asKeys = asListOf(asText as Reader<ChatKey>);

const readIndex = asRecord({
  v: asNumber,
  userId: asNumber,
  items: asItems,
  rooms: asAnyRecord,
  channels: asAnyRecord,
  previews: asMapOf(asPreview),
  users: asAnyRecord,
  unreadByChat: asMapOf(asListOf(asId)),
  tailKeys: asKeys,
});

const parse = asJsonOf((value) => value);

export const parseIndex = (text: string | null, userId: number): CacheIndex | null => {
  const stored = parse(text);
  const index = readIndex(stored);
  if (index?.v !== CACHE_VERSION || index.userId !== userId) return null;
  const { savedAt, bots, mutedKeys, pinnedKeys } = stored as Record<string, unknown>;
  const records = readTimeline({ ...index, groups: index.rooms, bots });
  return {
    ...index,
    savedAt: asNumber(savedAt) ?? 0,
    rooms: records.rooms,
    channels: records.channels,
    bots: records.bots ?? {},
    users: records.users as CacheIndex['users'],
    // Absent from what earlier versions wrote.
    mutedKeys: asKeys(mutedKeys) ?? [],
    pinnedKeys: asKeys(pinnedKeys) ?? [],
    tailKeys: index.tailKeys.slice(0, MAX_CACHED_CHATS),
  };
};

export const parseTail = (text: string | null): CacheTail | null => {
  const messages = asMessages(parse(text));
  return messages?.length ? messages.slice(-TAIL_LIMIT) : null;
};
