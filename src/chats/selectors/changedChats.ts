import { itemKey } from '@/chats/orderedChats';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';

import type { RowSources } from './chatRow';

interface Version<K> {
  keysChangedIn(other: Version<K>): K[];
}

/** The keys under which two versions of a map hold different values. */
const changedKeys = <K>(held: Version<K>, next: Version<K>) =>
  held === next ? [] : [...held.keysChangedIn(next), ...next.keysChangedIn(held)];

/** The same for plain records. */
const changedFields = <K extends string>(
  held: Partial<Record<K, unknown>>,
  next: Partial<Record<K, unknown>>,
) =>
  held === next
    ? []
    : ([...Object.keys(held), ...Object.keys(next)] as K[]).filter(
        (key) => held[key] !== next[key],
      );

const ofType = (type: ChatType, ids: (string | number)[]) =>
  ids.map((id) => chatKey(Number(id), type));

/** Whoever has a new name or picture shows it in their own chat and as the last author in groups. */
const chatsOf = (people: number[], { previews }: RowSources) => {
  if (!people.length) return [];
  const authors = new Set<unknown>(people);
  const groups = previews
    .entries()
    .filter(([key, { from }]) => key.startsWith('group:') && authors.has(from))
    .map(([key]) => key);
  return [...groups, ...ofType('user', people)];
};

/** The chats whose rows may look different; all others are known to look the same. */
export const changedChats = (held: RowSources | undefined, next: RowSources): Set<ChatKey> => {
  if (held?.ownId !== next.ownId) {
    return new Set([...(held?.items.toArray() ?? []), ...next.items.toArray()].map(itemKey));
  }
  return new Set([
    ...changedKeys(held.items, next.items),
    ...changedKeys(held.previews, next.previews),
    ...changedKeys(held.unread, next.unread),
    ...chatsOf(changedKeys(held.users, next.users), next),
    ...changedFields(held.mentions, next.mentions),
    ...changedFields(held.unreadPosts, next.unreadPosts),
    ...changedFields(held.muted, next.muted),
    ...changedFields(held.pinned, next.pinned),
    ...changedFields(held.drafts, next.drafts),
    ...ofType('group', changedFields(held.rooms, next.rooms)),
    ...ofType('channel', changedFields(held.channels, next.channels)),
    ...ofType('bot', changedFields(held.bots, next.bots)),
  ]);
};
