import type { MediaItem } from './mediaLayout';

/** A cell moves with its picture when a neighbour is taken out. The same picture may be there twice. */
export const cellKeys = (items: readonly MediaItem[]) => {
  const seen = new Map<string, number>();
  return items.map((item) => {
    const address = item.localUri ?? item.url ?? `${'id' in item && item.id}`;
    const times = (seen.get(address) ?? 0) + 1;
    seen.set(address, times);
    return `${address} ${times}`;
  });
};
