/*
 * Turns the media that a client sends into the attachments that others see, looking up each
 * uploaded file by its id. The sender's ids are replaced by addresses, and a file that fails the
 * check of owner and type stops the whole message with Malformed.
 */
import type { OutgoingMedia } from '@/media/uploads/types';
import type { Attachment } from '@/messages/types';

import { Malformed } from '../check';
import { isDrawnPhoto } from '../media';
import type { Uploads } from '../uploads/uploads';

const MEDIA = new Set(['image', 'video', 'audio', 'videoNote']);

/** Unlike forwards, posts and call lines, media can be changed by an edit. */
export const isMedia = ({ type }: Attachment) => MEDIA.has(type);

/** How sent media are shown. Nobody can send what somebody else has uploaded, or nobody. */
export const attachmentsOf = (
  uploads: Uploads,
  sender: number,
  media: readonly OutgoingMedia[] = [],
): Attachment[] => {
  // The type is a prefix: 'image/' takes a PNG as well, 'image/jpeg' does not. An unknown id and
  // somebody else's get the same error.
  const own = (id: string | number, type: string) => {
    const upload = uploads.find(id);
    if (upload?.owner === sender && upload.file.type.startsWith(type)) return upload;
    throw new Malformed(`media has a file of the type ${type} that the sender never uploaded`);
  };
  const posterOf = (id?: string) => (id ? own(id, 'image/jpeg').address : undefined);

  return media.map((item): Attachment => {
    switch (item.type) {
      case 'image': {
        // Drawn ones belong to everybody.
        if (isDrawnPhoto(item.url)) return item;
        const { width, height } = own(item.url, 'image/');
        // What was sent is spread last, so a size that came with the item wins over the stored
        // one.
        return { width, height, ...item };
      }
      case 'video': {
        const { videoId, posterPublicId, ...size } = item;
        const { address, isReady, durationMs } = own(videoId, 'video/');
        const imageUrl = posterOf(posterPublicId);
        // Null tells clients that the video is still being prepared.
        return { ...size, id: videoId, url: isReady ? address : null, imageUrl, durationMs };
      }
      case 'audio': {
        const { publicId, ...facts } = item;
        return { ...facts, url: own(publicId, 'audio/mp4').address };
      }
      case 'videoNote': {
        const { publicId, posterPublicId, ...facts } = item;
        const posterUrl = posterOf(posterPublicId);
        return { ...facts, url: own(publicId, 'video/mp4').address, posterUrl };
      }
    }
  });
};

/** What chat previews count. */
export const mediaKinds = (attachments: Attachment[] = []) => {
  const media = attachments.filter(isMedia).map(({ type }) => ({ type }));
  // Undefined, not an empty list, when a message has no media.
  return media.length ? media : undefined;
};
