import type { Attachment } from '@/messages/types';

const MEDIA = new Set(['image', 'video', 'audio', 'videoNote']);

/** Unlike forwards, posts and call lines, media can be changed by an edit. */
export const isMedia = ({ type }: Attachment) => MEDIA.has(type);

/** What chat previews count. */
export const mediaKinds = (attachments: Attachment[] = []) => {
  const media = attachments.filter(isMedia).map(({ type }) => ({ type }));
  return media.length ? media : undefined;
};
