/*
 * Turns the store's state into the plain data that the chat cache keeps: an index of at most 30
 * chats and, beside it, the newest messages of each. The chats are chosen first; their keys and
 * ids then decide which rooms, previews, people and unread ids go along. The state is only read,
 * and whatever has no value is left out of the records.
 */
import { itemKey } from '@/chats/orderedChats';
import type { TimelineItem } from '@/chats/types';
import type { ChatMessages } from '@/messages/chatMessages';
import type { ChatKey, ChatType } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import {
  CACHE_VERSION,
  type CacheIndex,
  type CacheTail,
  MAX_CACHED_CHATS,
  TAIL_LIMIT,
} from './format';
import { positionOf, rememberedCursor } from '../catchUp/cursors';

interface Snapshot {
  index: CacheIndex;
  tails: Partial<Record<ChatKey, CacheTail>>;
}

/** The newest messages that the server knows, up to a gap: nothing would tell the next run of it. */
const tailOf = (key: ChatKey, chat: ChatMessages | undefined): CacheTail => {
  if (!chat?.loaded) return [];
  // Without a remembered cursor the end is Infinity and cuts nothing. With a cursor at 120, a
  // message at 120 stays and one at 121 goes.
  const end = rememberedCursor(key) ?? Infinity;
  // The cut to 50 comes before the filters: if 3 of the newest 50 are unsent, 47 remain, and no
  // older ones take their place.
  return chat.ids
    .slice(-TAIL_LIMIT)
    .map((id) => chat.entities.get(id)!)
    .filter((message) => message.id > 0 && !message.pending && !message.failed)
    .filter((message) => positionOf(message) <= end);
};

/** The newest chats with what it takes to draw them; none while nobody is signed in. */
export const buildSnapshot = (state: RootState, savedAt: number): Snapshot | null => {
  const { auth, chatMember, chats, messages, unread, users } = state;
  if (auth.userId === null) return null;
  const isPinned = (item: TimelineItem) => !!chatMember.pinned[itemKey(item)];
  // These go before the list is cut, so they take none of the 30 places.
  const listed = chats.items.toArray().filter(({ type }) => type !== 'external-resource');
  // The list begins with the pinned ones, however old they are.
  const items = [...listed.filter(isPinned), ...listed.filter((item) => !isPinned(item))].slice(
    0,
    MAX_CACHED_CHATS,
  );
  const keys = items.map(itemKey);
  const idsOf = (type: ChatType) => items.filter((item) => item.type === type).map(({ id }) => id);

  const tails = entriesOf(keys, (key) => {
    const tail = tailOf(key, messages.byChat.get(key));
    // An empty tail becomes undefined, which keeps its key out of `tails` and so out of
    // `tailKeys`.
    return tail.length ? tail : undefined;
  });
  // Authors come from the kept messages, so their names are there to draw even for people without
  // a chat of their own in the list.
  const authors = Object.values(tails).flatMap((tail) => tail.map(({ from }) => from ?? 0));
  const people = [...new Set([...idsOf('user'), ...authors])];

  const index: CacheIndex = {
    v: CACHE_VERSION,
    userId: auth.userId,
    savedAt,
    items,
    rooms: entriesOf(idsOf('group'), (id) => chats.rooms[id]),
    channels: entriesOf(idsOf('channel'), (id) => {
      // The count lives in another slice, so it is copied into the channel's record.
      const channel = chats.channels[id];
      return channel && { ...channel, unread: unread.channels[`channel:${id}`] ?? 0 };
    }),
    bots: entriesOf(idsOf('bot'), (id) => {
      const bot = chats.bots[id];
      return bot && { name: bot.name, avatar: bot.avatar, handle: bot.handle };
    }),
    previews: entriesOf(keys, (key) => chats.previews.get(key)),
    users: entriesOf(people, (id) => users.entities.get(id)),
    unreadByChat: entriesOf(keys, (key) => {
      const ids = unread.byChat.get(key);
      return ids?.length ? [...ids] : undefined;
    }),
    mutedKeys: keys.filter((key) => chatMember.muted[key]),
    pinnedKeys: keys.filter((key) => chatMember.pinned[key]),
    tailKeys: keys.filter((key) => key in tails),
  };
  return { index, tails };
};

/** A record of those keys that have a value. */
const entriesOf = <K extends string | number, V>(
  keys: readonly K[],
  valueOf: (key: K) => V | undefined,
) => {
  const entries = {} as Record<K, V>;
  for (const key of keys) {
    const value = valueOf(key);
    if (value !== undefined) entries[key] = value;
  }
  return entries;
};
