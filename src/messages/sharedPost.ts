/*
 * Reads the post that a message shares out of its attachments, as flat data for a card. Fields are
 * checked one by one, and what doesn't fit becomes null, false or empty. `postToShare` goes the
 * other way and makes an attachment that `sharedPostCard` reads as unavailable.
 */
import { recordsOf } from '@/lib/readers';

import { decodeEntities } from './decodeEntities';
import { forwardMediaOf, type ForwardMedia } from './forwards';
import type { Attachment } from './types';

export interface SharedPostInfo {
  postId: number;
  available: boolean;
  authorId: number | null;
  isWall: boolean;
  authorName: string | null;
  text: string;
  media: ForwardMedia[];
  isVideo: boolean;
}

const isId = (value: unknown): value is number => typeof value === 'number' && value > 0;

const unavailable = (postId: number): SharedPostInfo => ({
  postId,
  available: false,
  authorId: null,
  isWall: false,
  authorName: null,
  text: '',
  media: [],
  isVideo: false,
});

export const sharedPostCard = (
  attachments: readonly Attachment[] | null | undefined,
): SharedPostInfo | null => {
  // A post without a usable id is passed over, so that a later one can still be found.
  const shared = recordsOf(attachments)
    .filter((item) => item.type === 'post')
    .find((item) => isId(item.post?.id));
  if (!shared) return null;
  const { post, user } = shared;
  // Only a literal `true` counts; otherwise even an author or text that came along is left out.
  if (post.available !== true) return unavailable(post.id);
  return {
    postId: post.id,
    available: true,
    authorId: isId(post.authorId) ? post.authorId : null,
    isWall: post.isWall === true,
    authorName: (typeof user?.name === 'string' && user.name) || null,
    text: decodeEntities(post.text),
    media: forwardMediaOf(post.attachments),
    isVideo: recordsOf(post.attachments).some((item) => item.type === 'video'),
  };
};

/** Until the server's copy comes, the message has a post of which nothing is known. */
export const postToShare = (id: number) => {
  const attachment = { type: 'post', post: { id, available: false }, user: {} } as const;
  return { postId: id, attachment };
};
