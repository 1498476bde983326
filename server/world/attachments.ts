import type { OutgoingMedia } from '@/media/uploads/types';
import type { Attachment } from '@/messages/types';

const MEDIA = new Set(['image', 'video', 'audio', 'videoNote']);

/** Unlike forwards, posts and call lines, media can be changed by an edit. */
export const isMedia = ({ type }: Attachment) => MEDIA.has(type);

/** How sent media are shown; only pictures come with their address. */
export const attachmentsOf = (media: readonly OutgoingMedia[]): Attachment[] =>
  media.filter(({ type }) => type === 'image') as Attachment[];

/** What chat previews count. */
export const mediaKinds = (attachments: Attachment[] = []) => {
  const media = attachments.filter(isMedia).map(({ type }) => ({ type }));
  return media.length ? media : undefined;
};
