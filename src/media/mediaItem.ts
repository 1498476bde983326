import { videoIdOf } from '@/messages/attachments';
import type { ForwardMedia } from '@/messages/forwards';
import type { BoxMedia } from '@/messages/types';
import { normalizeImageUri } from '@/ui/format/imageUri';

/** What the sender of a message has on this device; it stands for the server's copy. */
interface OwnFiles {
  localUri?: string;
  localPosterUri?: string;
}

/** A photo or a video, of the message itself or of a forwarded one. */
export type MediaItem = (BoxMedia | ForwardMedia) & OwnFiles;

/** A photo without an address is nothing to look at. */
export const isRenderable = (item: MediaItem) =>
  item.type === 'video' || normalizeImageUri(item.localUri ?? item.url) !== null;

/** Tells it from any other. Stays from the sender's own file to the server's copy, and when a video can be played. */
export const nameOfMedia = (item: MediaItem) => `${item.localUri ?? (videoIdOf(item) || item.url)}`;
