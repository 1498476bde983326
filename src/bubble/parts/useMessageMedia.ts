/*
 * Gathers the boxes, handlers and keys for a message's media into one object. Both box hooks run
 * whatever the items are, since hooks can't be called conditionally; just the selector for upload
 * keys is chosen by the message's state.
 */
import { config } from '@/lib/config';
import { useMediaGroupBox } from '@/media/grid/album/useMediaGroupBox';
import { useSingleMediaBox } from '@/media/grid/useSingleMediaBox';
import type { MediaItem } from '@/media/mediaItem';
import { selectMediaCellClientKeys } from '@/media/uploads/selectors';
import { useAppSelector } from '@/store/hooks';

import type { BubbleProps } from '../MessageBubble';

/**
 * One shared array, because a new one per call would look like a change to the store hook and
 * redraw the bubble.
 */
const NO_KEYS: string[] = [];
const selectNoKeys = () => NO_KEYS;

/** What the grid needs to show a message's own media. */
export const useMessageMedia = (
  { message, chatKey, openMenu }: Pick<BubbleProps, 'message' | 'chatKey' | 'openMenu'>,
  items: readonly MediaItem[],
  width?: number,
  bounds = config.mediaLayout,
) => {
  const { clientId, pending } = message;
  return {
    items,
    singleBox: useSingleMediaBox(items, width, bounds),
    groupBox: useMediaGroupBox(items, width, bounds),
    onLongPress: openMenu,
    chatKey,
    clientId,
    pendingClientKeys: useAppSelector(
      pending && chatKey ? selectMediaCellClientKeys(chatKey, clientId) : selectNoKeys,
    ),
  };
};
