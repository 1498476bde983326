/*
 * Turns finished uploads into outgoing media. Each item goes through doneMediaOf, which checks
 * what its kind can't do without and answers null if that is lacking; uploadsToMedia then drops
 * the nulls and keeps the order of the rest.
 */
import type { OutgoingMedia, UploadItem } from './types';

const MAX_SIDE = 16384;

/** Both sides in whole pixels, or neither. */
export const wireDims = (width?: number, height?: number) => {
  // A missing side becomes NaN, which fails the comparison below, so 800 by nothing gives
  // undefined, and spreading that adds no keys. Rounding comes before the check: 0.4 turns into 0
  // and is refused.
  const size = { width: Math.round(width ?? NaN), height: Math.round(height ?? NaN) };
  const fits = Object.values(size).every((side) => side >= 1 && side <= MAX_SIDE);
  return fits ? size : undefined;
};

const doneMediaOf = (item: UploadItem): OutgoingMedia | null => {
  const { kind, url, videoId, publicId, durationMs, waveform, dimension, posterPublicId } = item;
  if (item.status !== 'done') return null;
  const poster = posterPublicId ? { posterPublicId } : {};
  switch (kind) {
    case 'image':
      return url ? { type: kind, url, ...wireDims(item.width, item.height) } : null;
    case 'video':
      // Checked by type and not by truth, so an id of 0 passes.
      if (typeof videoId !== 'number') return null;
      return { type: kind, videoId, ...wireDims(item.width, item.height), ...poster };
    case 'audio':
      if (!publicId || typeof durationMs !== 'number') return null;
      return { type: kind, publicId, durationMs, ...(waveform && { waveform }) };
    case 'videoNote':
      if (!publicId || typeof durationMs !== 'number') return null;
      return { type: kind, publicId, durationMs, ...(dimension && { dimension }), ...poster };
  }
};

/** Unfinished uploads are left out. */
export const uploadsToMedia = (items: readonly UploadItem[]): OutgoingMedia[] =>
  items.map(doneMediaOf).filter((media) => media !== null);
