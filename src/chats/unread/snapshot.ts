import { isEqual } from '@/lib/isEqual';
import {
  asId,
  asListOf,
  asMapOf,
  asNumber,
  asOpenRecord,
  isRecord,
  type Reader,
} from '@/lib/readers';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { KeyMap } from '@/store/keyMap';

export type UnreadIds = KeyMap<ChatKey, readonly number[]>;
export type ByChat<T> = Partial<Record<ChatKey, T>>;

type IdsById = Record<string, number[]>;

/** Everything unread, as the server counts it. */
export interface UnreadSnapshot {
  total?: number;
  items?: IdsById;
  itemsRoom?: IdsById;
  itemsResource?: IdsById;
  itemsBot?: IdsById;
  /** The unread messages that mention the user, of all chats. */
  refMessageIds?: number[];
  /** Unread posts by channel. */
  channelsUnread?: Record<string, number>;
  /** How many chats of each kind have something unread. */
  chatsUsers?: number;
  chatsGroups?: number;
  chatsBots?: number;
  /** Present when channels count in the badge. */
  chatsChannels?: number;
}

const asIds = asListOf(asId);
const asIdsById = asMapOf(asIds);

export const asUnreadSnapshot: Reader<UnreadSnapshot> = asOpenRecord({
  total: asNumber,
  items: asIdsById,
  itemsRoom: asIdsById,
  itemsResource: asIdsById,
  itemsBot: asIdsById,
  refMessageIds: asIds,
});

/** Without a total it is no count. */
export const isUnreadSnapshot = (value: unknown): value is UnreadSnapshot =>
  isRecord(value) && typeof value.total === 'number';

export const isCount = (value: unknown): value is number =>
  Number.isInteger(value) && (value as number) >= 0;

const entriesOf = (type: ChatType, lists?: IdsById) =>
  Object.entries(lists ?? {})
    .filter(([id, ids]) => Number.isInteger(Number(id)) && Array.isArray(ids))
    .map(([id, ids]) => [chatKey(Number(id), type), ids] as const);

export const unreadOf = (snapshot: UnreadSnapshot) => [
  ...entriesOf('user', snapshot.items),
  ...entriesOf('group', snapshot.itemsRoom),
  ...entriesOf('external-resource', snapshot.itemsResource),
  ...entriesOf('bot', snapshot.itemsBot),
];

/** Holds the new lists; chats in which nothing changed keep theirs, and with no change at all so does the map. */
export const reuseUnchanged = (held: UnreadIds, unread: ReturnType<typeof unreadOf>) => {
  const listed = new Set(unread.map(([key]) => key));
  let next = held;
  for (const key of held.keys()) if (!listed.has(key)) next = next.delete(key);
  for (const [key, ids] of unread) if (!isEqual(held.get(key), ids)) next = next.set(key, ids);
  return next;
};

/** The same for a plain record. */
export const reuseEqual = <T>(held: ByChat<T>, next: ByChat<T>) => {
  if (isEqual(held, next)) return held;
  for (const key of Object.keys(next) as ChatKey[]) {
    if (isEqual(held[key], next[key])) next[key] = held[key];
  }
  return next;
};

export const refsOf = (unread: ReturnType<typeof unreadOf>, refMessageIds?: number[]) => {
  const refs = new Set(Array.isArray(refMessageIds) ? refMessageIds : []);
  const byChat: ByChat<number[]> = {};
  if (!refs.size) return byChat;
  for (const [key, ids] of unread) {
    const mentions = ids.filter((id) => refs.has(id));
    if (mentions.length) byChat[key] = mentions;
  }
  return byChat;
};

/** Null when the snapshot says nothing about channels. */
export const snapshotChannels = ({ channelsUnread }: UnreadSnapshot): ByChat<number> | null => {
  if (typeof channelsUnread !== 'object' || !channelsUnread || Array.isArray(channelsUnread)) {
    return null;
  }
  const counts = Object.entries(channelsUnread)
    .map(([id, count]) => [Number(id), count] as const)
    .filter(([id, count]) => Number.isInteger(id) && id > 0 && isCount(count) && count > 0)
    .map(([id, count]) => [chatKey(id, 'channel'), count]);
  return Object.fromEntries(counts);
};

/** Null when the server doesn't count all kinds of chats; the badge then goes by what is held here. */
export const serverBadgeChats = (snapshot: UnreadSnapshot) => {
  const { chatsUsers, chatsGroups, chatsBots, chatsChannels } = snapshot;
  const counts = [chatsUsers, chatsGroups, chatsBots];
  if (!counts.every(isCount)) return null;
  return [...counts, isCount(chatsChannels) ? chatsChannels : 0].reduce(
    (sum, count) => sum + count,
  );
};
