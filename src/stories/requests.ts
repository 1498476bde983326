import { asCount, asId, asListOf, asOpenRecord, asText, asTime, type Reader } from '@/lib/readers';
import { request } from '@/lib/request';
import { asAttachments } from '@/messages/readers';

import type { StoryPost, Wall } from './types';

const asFields = asOpenRecord(
  {
    id: asId,
    authorId: asId,
    text: asText,
    attachments: asAttachments,
    created: asTime,
    edited: asTime,
    commentCount: asCount,
  },
  'id',
  'authorId',
);

const BARE = { text: '', attachments: [], created: 0, edited: 0, commentCount: 0 };

const asStoryPost: Reader<StoryPost> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields };
};

/** Somebody's stories, in the order in which they are played. `live`: without those of earlier days. */
export const getUserWall = async (
  userId: number,
  { offset = 0, limit = 50, live = false } = {},
): Promise<Wall> => {
  const { fields } = await request('getUserWall', { userId, offset, limit, live });
  if (fields.status !== true) return { posts: [], notify: false };
  return { posts: asListOf(asStoryPost)(fields.posts) ?? [], notify: fields.notify === true };
};
