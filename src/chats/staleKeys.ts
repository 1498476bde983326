import type { ChatKey } from '@/store/chatKey';

import { itemKey, type OrderedChats } from './orderedChats';
import type { TimelineItem } from './types';

/** A reply with this many chats may be only the first page of the list. */
export const TIMELINE_ACK_PAGE = 25;

interface Held {
  items: OrderedChats;
  /** The chats that came from the cache. */
  hydratedKeys: readonly ChatKey[];
}

/** Chats that may be gone without anybody having told this device. */
const doubtfulKeys = ({ items, hydratedKeys }: Held, { bots }: Listed) => {
  const left = items.toArray().filter(isLeavable).map(itemKey);
  return [...new Set([...hydratedKeys, ...left])].filter((key) => bots || !key.startsWith('bot:'));
};

const isLeavable = ({ type }: TimelineItem) => type === 'group' || type === 'channel';

interface Listed {
  items: readonly TimelineItem[];
  /** Missing when the list says nothing about bots. */
  bots?: object;
}

/**
 * The chats that a full list of the server lacks: of those from the cache, and of all groups and channels. Below
 * its first page nothing is known, nor of chats that have moved since it was `asked` for.
 */
export const staleKeys = (held: Held, listed: Listed, asked = held.items) => {
  const listedKeys = new Set(listed.items.map(itemKey));
  const floor =
    listed.items.length < TIMELINE_ACK_PAGE
      ? -Infinity
      : listed.items.reduce((lowest, { order }) => Math.min(lowest, order), Infinity);
  return doubtfulKeys(held, listed).filter((key) => {
    const item = held.items.get(key);
    return item && item === asked.get(key) && item.order > floor && !listedKeys.has(key);
  });
};
