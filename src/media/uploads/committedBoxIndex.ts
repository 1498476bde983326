import type { UploadItem } from './types';

const isBoxItem = ({ kind }: UploadItem) => kind === 'image' || kind === 'video';

/** The item's place among the photos and videos of its message, or -1. */
export const committedBoxIndex = (items: readonly UploadItem[], clientKey: string) => {
  const localId = items.find((item) => item.clientKey === clientKey)?.committedTo;
  return items
    .filter((item) => isBoxItem(item) && localId && item.committedTo === localId)
    .findIndex((item) => item.clientKey === clientKey);
};
