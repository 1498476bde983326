import {
  asCount,
  asFlag,
  asId,
  asListOf,
  asOpenRecord,
  asRecord,
  asText,
  asTime,
  type Reader,
} from '@/lib/readers';
import { request } from '@/lib/request';
import { decodeEntities } from '@/messages/decodeEntities';
import { asAttachments } from '@/messages/readers';
import { getShareLink } from '@/people/sharing/links';
import { changeFor } from '@/store/change';

import type { StoryAuthor, StoryPost, StoryPublishRequest, Wall } from './types';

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

const BARE = { attachments: [], created: 0, edited: 0, commentCount: 0 };

const asStoryPost: Reader<StoryPost> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields, text: decodeEntities(fields.text) };
};

export const storiesIn = ({ posts }: { readonly posts?: unknown }) =>
  asListOf(asStoryPost)(posts) ?? [];

const asStoryAuthor: Reader<StoryAuthor> = asRecord({
  userId: asId,
  hasUnseen: asFlag,
  count: asCount,
});

const asPublished = asRecord({ channelId: asId });

export const publishStory = (story: StoryPublishRequest) =>
  changeFor('publishStory', story, asPublished);

const PUBLISH_ERRORS: Partial<Record<string, string>> = {
  NETWORK: 'Нет связи с сервером. История сохранена — попробуйте отправить ещё раз.',
  BAD_PARAMS: 'Сервер не принял фото или видео. Попробуйте выбрать другое.',
  UNAUTHORIZED: 'Сессия истекла. Войдите заново и повторите.',
};

export const publishStoryError = (code: string) =>
  PUBLISH_ERRORS[code] ?? 'Не удалось опубликовать историю. Попробуйте ещё раз.';

/**
 * Somebody's stories, in the order in which they are played. `live`: without those of earlier days. A refusal
 * that will hold reads as an empty wall; null when it is worth asking again.
 */
export const getUserWall = async (
  userId: number,
  { offset = 0, limit = 50, live = false } = {},
): Promise<Wall | null> => {
  const { decided, fields } = await request('getUserWall', { userId, offset, limit, live });
  if (!decided) return null;
  if (fields.status !== true) return { posts: [], notify: false };
  return { posts: storiesIn(fields), notify: fields.notify === true };
};

/** In the order to show; the user may be among them. Null when it is worth asking again; a refusal reads as nobody. */
export const getStoriesFeed = async (): Promise<StoryAuthor[] | null> => {
  const { decided, fields } = await request('getStoriesFeed');
  if (!decided) return null;
  return (fields.status === true && asListOf(asStoryAuthor)(fields.authors)) || [];
};

export const markStoryViewed = async (postId: number) => {
  await request('markStoryViewed', { postId });
};

export const getStoryLink = (postId: number) => getShareLink('post', postId);

/** The new state; null when it stays as it was. */
export const setStoryNotify = async (userId: number, enabled: boolean): Promise<boolean | null> => {
  const { fields } = await request('setStoryNotify', { userId, enabled });
  return fields.status === true ? fields.enabled === true : null;
};

/** Tells whether the author is hidden now. */
export const setStoryAuthorHidden = async (userId: number, hidden: boolean) => {
  const { fields } = await request('setStoryAuthorHidden', { userId, hidden });
  return fields.status === true && fields.enabled === true;
};
