/*
 * Gives sent videos their addresses once the uploads are finished. It goes through the stored
 * messages, picks those in which a video still has no address, however deeply forwards and posts
 * are nested, and builds completed copies of their attachments. These go to `resolveMedia`, which
 * stores and announces them.
 */
import type { Attachment } from '@/messages/types';

import type { Backend } from '../backend';
import { resolveMedia } from './talk';

/** Sent videos can be played from now on, and everybody who has one hears where it is. */
export const publishVideos = (backend: Backend) => {
  const { faults, uploads, world } = backend;
  if (faults.holdsVideos || !uploads.finishAll()) return;
  for (const message of world.messages.values()) {
    const { attachments = [] } = message;
    if (attachments.some(isWaiting)) {
      const complete = attachments.map((item) =>
        withAddress(item, (id) => uploads.find(id)?.address),
      );
      resolveMedia(backend, message, complete);
    }
  }
};

/** What a forward or a shared post shows. */
const innerOf = (item: Attachment) => {
  if (item.type === 'forward') return item.message?.attachments;
  return item.type === 'post' ? item.post.attachments : undefined;
};

const isWaiting = (item: Attachment): boolean =>
  item.type === 'video' ? !item.url : !!innerOf(item)?.some(isWaiting);

const withAddress = (
  item: Attachment,
  addressOf: (videoId: number) => string | undefined,
): Attachment => {
  // An address already there is kept. If none is found the result is null, so the video still
  // counts as waiting and a later call tries it again.
  if (item.type === 'video') return { ...item, url: item.url ?? addressOf(item.id ?? 0) ?? null };
  const attachments = innerOf(item)?.map((inner) => withAddress(inner, addressOf));
  if (item.type === 'forward' && item.message) {
    return { ...item, message: { ...item.message, attachments } };
  }
  return item.type === 'post' ? { ...item, post: { ...item.post, attachments } } : item;
};
