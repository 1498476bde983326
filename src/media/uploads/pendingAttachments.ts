/*
 * Turns each upload, whatever its status, into the attachment that a pending message shows,
 * keeping order and count. Files on the device serve as the source, except for an image that
 * already has its url.
 */
import type { Attachment } from '@/messages/types';

import type { UploadItem } from './types';
import { wireDims } from './wireMedia';

const pendingAttachmentOf = (item: UploadItem): Attachment => {
  const { kind, localUri, durationMs = 0, waveform, dimension, posterUri, videoId } = item;
  const url = localUri;
  const size = wireDims(item.width, item.height);
  switch (kind) {
    case 'image':
      // `||` rather than `??`, so an empty url falls back to the local file as well.
      return { type: kind, url: item.url || url, localUri, ...size };
    case 'video':
      // `url` stays null even for a finished video.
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
