import { warnBg } from '@/lib/warnBg';
import { discardOwnCopy, releaseOwnedCopy } from '@/media/uploads/assets';
import { toUploadable, videoThumbnail } from '@/media/uploads/frames';
import { checkAssetSize, MediaUserError } from '@/media/uploads/limits';
import { wireDims } from '@/media/uploads/outgoing';
import {
  uploadPhoto,
  uploadPosterFrame,
  uploadVideo,
  type UploadWatch,
} from '@/media/uploads/transports';
import { selectMyUserId } from '@/session/selectors';
import { untilLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { getUserWall, publishStory, publishStoryError } from '../requests';
import { loadStories } from '../row/loadStories';
import type { StoryAudience, StoryMediaItem, Wall } from '../types';
import type { StoryMediaParam } from './storyMedia';

export interface Story {
  media: StoryMediaParam;
  caption: string;
  audience: StoryAudience;
}

/** What to tell the user. */
export interface Failure {
  title: string;
  message: string;
}

/**
 * Uploads the file and publishes it. Nothing is told, and nothing goes out, once the user has logged out. Every
 * screen has its own, which remembers what may be out although the answer got lost: that isn't sent twice.
 */
export const createPublisher = () => {
  let unsure: { story: Story; wallBefore: Promise<Wall | null> } | undefined;

  return (
      story: Story,
      onProgress: (fraction: number) => void,
    ): AppThunk<Promise<Failure | 'published' | 'dropped'>> =>
    async (dispatch, getState) => {
      const isWanted = untilLogout();
      const userId = selectMyUserId(getState());
      if (userId === null) return 'dropped';
      const earlier = unsure && isSame(unsure.story, story) ? unsure : undefined;
      const wallBefore = earlier?.wallBefore ?? getUserWall(userId, LIVE);
      const isOut = () => hasCome(userId, story.caption.trim(), wallBefore);

      let result =
        earlier && (await isOut())
          ? ('published' as const)
          : await send(story, userId, { onProgress, isWanted });
      if (result === 'unsure') {
        unsure = { story, wallBefore };
        result = (await isOut()) ? 'published' : refusal('NETWORK');
      }
      if (!isWanted()) return 'dropped';
      if (result === 'published') {
        unsure = undefined;
        releaseOwnedCopy(story.media.asset);
        void dispatch(loadStories());
      }
      return result;
    };
};

const isSame = (one: Story, other: Story) =>
  one.caption === other.caption && one.audience === other.audience;

const LIVE = { live: true };

/** Whether there is a new story with this caption. */
const hasCome = async (userId: number, text: string, wallBefore: Promise<Wall | null>) => {
  const [before, after] = await Promise.all([wallBefore, getUserWall(userId, LIVE)]);
  if (!before || !after) return false;
  const known = new Set(before.posts.map(({ id }) => id));
  return after.posts.some((post) => !known.has(post.id) && post.text === text);
};

const refusal = (code: string): Failure => ({
  title: 'Не удалось опубликовать',
  message: publishStoryError(code),
});

const send = async (
  { media, caption, audience }: Story,
  userId: number,
  watch: UploadWatch & { isWanted: () => boolean },
): Promise<Failure | 'published' | 'unsure' | 'dropped'> => {
  let item: StoryMediaItem;
  try {
    item = await upload(media, userId, watch);
  } catch (error) {
    if (!watch.isWanted()) return 'dropped';
    warnBg('story.upload', error);
    return { title: 'Не удалось загрузить', message: uploadFault(error) };
  }
  if (!watch.isWanted()) return 'dropped';
  const text = caption.trim();
  const answer = await publishStory({ ...(text && { text }), media: [item], audience });
  if (answer.ok) return 'published';
  return answer.error === 'NETWORK' ? 'unsure' : refusal(answer.error);
};

const uploadFault = (error: unknown) =>
  error instanceof MediaUserError
    ? error.message
    : 'Файл не отправился. Проверьте связь и попробуйте ещё раз.';

const upload = async (
  { kind, asset }: StoryMediaParam,
  userId: number,
  watch: UploadWatch,
): Promise<StoryMediaItem> => {
  const refusal = checkAssetSize(asset);
  if (refusal) throw new MediaUserError(refusal);
  if (kind === 'image') {
    const file = await toUploadable(asset);
    const url = await uploadPhoto(file, watch).finally(() => {
      if (file !== asset) discardOwnCopy(file.uri);
    });
    return { type: kind, url, ...wireDims(asset.width, asset.height) };
  }
  const posterPublicId = await uploadPoster(asset, userId, watch);
  const videoId = await uploadVideo(asset, userId, watch);
  return { type: kind, videoId, ...(posterPublicId && { posterPublicId }) };
};

/** Never fails: a video does without. */
const uploadPoster = async (
  { uri, name }: StoryMediaParam['asset'],
  userId: number,
  { isWanted }: UploadWatch,
) => {
  const frame = await videoThumbnail(uri);
  if (!frame) return undefined;
  try {
    return await uploadPosterFrame(frame, name, userId, { isWanted });
  } catch (error) {
    warnBg('story.poster', error);
    return undefined;
  } finally {
    discardOwnCopy(frame);
  }
};
