import type { ForwardMedia } from '@/messages/forwards';
import type { BoxMedia } from '@/messages/types';

/** A photo or a video, of the message itself or of a forwarded one. */
export type MediaItem = BoxMedia | ForwardMedia;
