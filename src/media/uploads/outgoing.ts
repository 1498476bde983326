/** What staged media become in a request, and in the conversation until the server has answered. */
import type { Attachment } from '@/messages/types';

import type { OutgoingMedia, UploadItem } from './types';

/**
 * The longest side that is sent, inclusive, compared after rounding.
 */
const MAX_SIDE = 16384;

/** Both sides in whole pixels, or neither. */
export const wireDims = (width?: number, height?: number) => {
  // A missing side becomes NaN, which fails both comparisons below, so it needs no check of its
  // own.
  const size = { width: Math.round(width ?? NaN), height: Math.round(height ?? NaN) };
  const fits = Object.values(size).every((side) => side >= 1 && side <= MAX_SIDE);
  return fits ? size : undefined;
};

/**
 * Gives null for an item that isn't done or lacks what its kind requires; `uploadsToMedia` filters
 * these out, so the result may be shorter than the list.
 */
const doneMediaOf = (item: UploadItem): OutgoingMedia | null => {
  const { kind, url, videoId, publicId, durationMs, waveform, dimension, posterPublicId } = item;
  if (item.status !== 'done') return null;
  const poster = posterPublicId ? { posterPublicId } : {};
  switch (kind) {
    case 'image':
      // Spreading undefined adds no keys, so an image without usable sides goes out with its url
      // alone.
      return url ? { type: kind, url, ...wireDims(item.width, item.height) } : null;
    case 'video':
      // Checks the type, not truthiness, so an id of 0 would pass.
      if (typeof videoId !== 'number') return null;
      return { type: kind, videoId, ...wireDims(item.width, item.height), ...poster };
    case 'audio':
      if (!publicId || typeof durationMs !== 'number') return null;
      // A duration of 0 is kept, but a missing waveform leaves no key behind.
      return { type: kind, publicId, durationMs, ...(waveform && { waveform }) };
    case 'videoNote':
      if (!publicId || typeof durationMs !== 'number') return null;
      return { type: kind, publicId, durationMs, ...(dimension && { dimension }), ...poster };
  }
};

/** Unfinished uploads are left out. */
export const uploadsToMedia = (items: readonly UploadItem[]): OutgoingMedia[] =>
  items.map(doneMediaOf).filter((media) => media !== null);

/**
 * Unlike `doneMediaOf` it takes items of any status and drops none, so the attachments match the
 * uploads one to one.
 */
const pendingAttachmentOf = (item: UploadItem): Attachment => {
  const { kind, localUri, durationMs = 0, waveform, dimension, posterUri, videoId } = item;
  const url = localUri;
  const size = wireDims(item.width, item.height);
  switch (kind) {
    case 'image':
      // Until the image has its url, the local file stands in; `||` covers an empty url too.
      return { type: kind, url: item.url || url, localUri, ...size };
    case 'video':
      // A video has no playable url yet: `localUri` carries the file, and `id` appears once
      // `videoId` is known.
      return {
        type: kind,
        url: null,
        localUri,
        ...(posterUri && { localPosterUri: posterUri }),
        ...(typeof videoId === 'number' && { id: videoId }),
        ...size,
      };
    case 'audio':
      return { type: kind, url, durationMs, ...(waveform && { waveform }) };
    case 'videoNote':
      return { type: kind, url, durationMs, ...(dimension && { dimension }) };
  }
};

/** What the conversation shows, from the files on this device, until the server has answered. */
export const uploadsToPendingAttachments = (items: readonly UploadItem[]) =>
  items.map(pendingAttachmentOf);
