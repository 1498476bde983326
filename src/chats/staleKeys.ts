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

/**
 * The chats that the cache brought back and the server no longer lists. Below the first page nothing is
 * known, and a reply without bots says nothing about them.
 */
export const staleKeys = (
  { items, hydratedKeys }: Held,
  listed: readonly TimelineItem[],
  hasBots: boolean,
) => {
  const listedKeys = new Set(listed.map(itemKey));
  const floor =
    listed.length < TIMELINE_ACK_PAGE
      ? -Infinity
      : listed.reduce((lowest, { order }) => Math.min(lowest, order), Infinity);
  return hydratedKeys.filter((key) => {
    const item = items.get(key);
    const isKnown = item && item.order > floor && (hasBots || item.type !== 'bot');
    return isKnown && !listedKeys.has(key);
  });
};
