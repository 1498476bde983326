import { useState } from 'react';

import { config } from '@/lib/config';
import { screenSize } from '@/platform/windowSize';
import { useExpanded } from '@/ui/layout/breakpoint';

import { type MediaItem, nameOfMedia } from '../../mediaItem';
import { mediaBudgets, type MediaBounds } from '../mediaLayout';
import { calculateMediaGroupLayout, type AlbumItem, type MediaGroupLayout } from './albumLayout';

const albumItem = (item: MediaItem): AlbumItem => ({
  type: item.type,
  ...('width' in item && { width: item.width, height: item.height }),
});

interface Room {
  availableWidth?: number;
  isMobile: boolean;
  bounds?: MediaBounds;
}

/** Null for less than two photos and videos, or without a width to fill. */
export const mediaGroupBox = (
  items: readonly MediaItem[],
  { availableWidth, isMobile, bounds = config.mediaLayout }: Room,
): MediaGroupLayout | null => {
  if (items.length < 2 || availableWidth === undefined) return null;
  // The window gets lower with the keyboard, the screen doesn't.
  const viewportHeight = screenSize().height;
  const room = { availableWidth, viewportHeight, isMobile };
  const { maxWidth, maxHeight } = mediaBudgets(room, bounds);
  return calculateMediaGroupLayout(items.map(albumItem), maxWidth, maxHeight);
};

/** Sizes that become known later don't change the album: a row that is being read keeps its height. */
export const useMediaGroupBox = (
  items: readonly MediaItem[],
  availableWidth?: number,
  bounds?: MediaBounds,
) => {
  const isMobile = !useExpanded();
  const names = items.map(nameOfMedia).join(' ');
  const basis = { names, availableWidth, isMobile, bounds };
  const [kept, keep] = useState(() => ({ basis, album: mediaGroupBox(items, basis) }));
  const isSame =
    kept.basis.names === names &&
    kept.basis.availableWidth === availableWidth &&
    kept.basis.isMobile === isMobile &&
    kept.basis.bounds === bounds;
  if (isSame) return kept.album;
  const album = mediaGroupBox(items, basis);
  keep({ basis, album });
  return album;
};
