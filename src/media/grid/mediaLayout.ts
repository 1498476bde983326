/*
 * Turns the size of a picture and the room around it into whole-pixel box dimensions. The budgets
 * come first; the clamped ratio is then fitted into them, least sizes and the real width correct
 * the result, and a picture that kept its shape is finally held to its upscale limit. The order
 * matters, since each correction that breaks the shape sets `isCropped`, which turns off the last
 * step and decides the fit.
 */
import type { Config } from '@/lib/config';
import type { Size } from '@/lib/geometry';
import { clamp, isPositiveFinite } from '@/lib/numbers';

export type MediaBounds = Omit<Config['mediaLayout'], 'debugOverlay'>;

export interface MediaBox extends Size {
  /** "cover": the box has another shape than the picture, which is cropped. */
  fit: 'contain' | 'cover';
  /** The picture's size isn't known. */
  usedFallbackRatio: boolean;
}

interface Room {
  availableWidth?: number;
  viewportHeight?: number;
  isMobile: boolean;
}

/** The largest box that a single picture or an album may fill. */
export const mediaBudgets = (
  { availableWidth, viewportHeight, isMobile }: Room,
  bounds: MediaBounds,
) => {
  // An unknown or non-positive measure counts as the least one, so the budget is never below the
  // minimum.
  const width = isPositiveFinite(availableWidth) ? availableWidth : bounds.minWidth;
  const height = isPositiveFinite(viewportHeight) ? viewportHeight : bounds.minHeight;
  // On mobile the budgets are shares of the room; elsewhere the width is capped and the viewport's
  // height is ignored.
  return isMobile
    ? {
        maxWidth: Math.max(bounds.minWidth, width * bounds.maxWidthMobileRatio),
        maxHeight: Math.max(bounds.minHeight, height * bounds.maxHeightMobileRatio),
      }
    : {
        maxWidth: Math.max(bounds.minWidth, Math.min(width, bounds.maxWidthDesktop)),
        maxHeight: Math.max(bounds.minHeight, bounds.maxHeightDesktop),
      };
};

/** The box of a photo or video that stands alone. */
export const calculateMediaLayout = (
  { sourceWidth, sourceHeight, ...room }: Room & { sourceWidth?: number; sourceHeight?: number },
  bounds: MediaBounds,
): MediaBox => {
  // Half a size is as good as none: 400 by NaN takes the fallback ratio.
  const source =
    isPositiveFinite(sourceWidth) && isPositiveFinite(sourceHeight)
      ? { width: sourceWidth, height: sourceHeight }
      : null;
  const ownRatio = source ? source.width / source.height : bounds.fallbackRatio;
  const ratio = clamp(ownRatio, bounds.extremeTallRatio, bounds.extremeWideRatio);
  const { maxWidth, maxHeight } = mediaBudgets(room, bounds);

  // Clamping alone means a crop: 5000 by 1000 has the ratio 5, and a lower limit changes it.
  let isCropped = ratio !== ownRatio;
  let width = maxWidth;
  let height = maxWidth / ratio;
  if (height > maxHeight) {
    width = maxHeight * ratio;
    height = maxHeight;
  }
  // Reached only with the full width, because a height cut to `maxHeight` is at least the minimum.
  // So the two floors never both apply.
  if (height < bounds.minHeight) {
    width = maxWidth;
    height = bounds.minHeight;
    isCropped = true;
  }
  if (width < bounds.minWidth) {
    width = bounds.minWidth;
    height = maxHeight;
    isCropped = true;
  }
  // The least width may exceed the room: 500 by 500 in 150 first gets 180 by 180, then 150 by 180,
  // cropped.
  const widest = isPositiveFinite(room.availableWidth) ? room.availableWidth : bounds.minWidth;
  if (width > widest) {
    width = widest;
    isCropped = true;
  }
  // Scaling a cropped box would undo its floors. An uncropped one may end below them: 50 by 50
  // with a factor of 2 becomes 100 by 100.
  if (source && !isCropped && bounds.maxUpscaleFactor > 0) {
    const scale = Math.min(width / source.width, height / source.height, bounds.maxUpscaleFactor);
    width = source.width * scale;
    height = source.height * scale;
  }
  return {
    width: Math.max(1, Math.round(width)),
    height: Math.max(1, Math.round(height)),
    fit: isCropped ? 'cover' : 'contain',
    usedFallbackRatio: !source,
  };
};
