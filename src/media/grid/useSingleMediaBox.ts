/*
 * Gives a lone photo or video its box and keeps the shape steady while better data arrives. The
 * size comes from what was kept for this item, then from its own fields, then from earlier
 * measurements; a photo with none of these is measured in an effect. The result goes with the
 * window's height and the breakpoint to `calculateMediaLayout`. Measurements are shared by all
 * mounts until logout, while the kept size belongs to one mount.
 */
import { useEffect, useState } from 'react';
import { Image } from 'react-native';

import { config } from '@/lib/config';
import type { Size } from '@/lib/geometry';
import { isPositiveFinite } from '@/lib/numbers';
import { warnBg } from '@/lib/warnBg';
import { fileAddress } from '@/platform/files/fileAddress';
import { useWindowSize } from '@/platform/windowSize';
import { atLogout } from '@/store/sameSession';
import { normalizeImageUri } from '@/ui/format/imageUri';
import { useExpanded } from '@/ui/layout/breakpoint';

import { type MediaItem, nameOfMedia } from '../mediaItem';
import { calculateMediaLayout, type MediaBounds } from './mediaLayout';

/** By address. */
const measuredSizes = new Map<string, Size>();
atLogout('measuredSizes', () => measuredSizes.clear());

const declaredSize = (item?: MediaItem): Size | null => {
  if (!item || !('width' in item)) return null;
  const { width, height } = item;
  return isPositiveFinite(width) && isPositiveFinite(height) ? { width, height } : null;
};

/** The first size that is known of a photo or video stays: a row that is being read doesn't change its height. */
const useSourceSize = (item?: MediaItem) => {
  // The kept size counts only under this name, so a component reused for another item starts anew.
  const name = item && nameOfMedia(item);
  const [kept, keep] = useState<{ name?: string; size: Size | null }>({ name, size: null });
  const declared = declaredSize(item);
  const address =
    !declared && item?.type === 'image' ? normalizeImageUri(item.localUri ?? item.url) : null;
  const keptSize = kept.name === name ? kept.size : null;
  const size = keptSize ?? declared ?? measuredSizes.get(address ?? '') ?? null;
  // Set during rendering, so React renders again before showing an outdated box. It settles at
  // once: the next pass finds the same name and the very object it kept.
  if (kept.name !== name || kept.size !== size) keep({ name, size });

  const toMeasure = size ? null : address;
  useEffect(() => {
    if (!toMeasure) return;
    let isWanted = true;
    Image.getSize(
      fileAddress(toMeasure),
      (width, height) => {
        // Stored even if the component has moved on, since the size still holds for that address.
        // Only the state update depends on `isWanted`, or a late answer could replace the size of
        // the next item.
        measuredSizes.set(toMeasure, { width, height });
        if (isWanted) keep({ name, size: { width, height } });
      },
      (error) => warnBg('mediaSize', error),
    );
    return () => {
      isWanted = false;
    };
  }, [toMeasure, name]);
  return size;
};

/** The box of the only photo or video; null for several, or without a width to fill. */
export const useSingleMediaBox = (
  items: readonly MediaItem[],
  availableWidth?: number,
  bounds: MediaBounds = config.mediaLayout,
) => {
  // Hooks must run in the same order on each render, so an album passes undefined through them and
  // leaves only afterwards.
  const item = items.length === 1 ? items[0] : undefined;
  const source = useSourceSize(item);
  const viewportHeight = useWindowSize().height;
  const isMobile = !useExpanded();
  if (!item || availableWidth === undefined) return null;
  // A video that has neither an address nor a size gets no box; with a size it gets one while it
  // waits.
  if (item.type === 'video' && !item.url && !source) return null;
  return calculateMediaLayout(
    {
      sourceWidth: source?.width,
      sourceHeight: source?.height,
      availableWidth,
      viewportHeight,
      isMobile,
    },
    bounds,
  );
};
