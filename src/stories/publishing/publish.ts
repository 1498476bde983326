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

/** Uploads the file and publishes it. Nothing is told, and nothing goes out, once the user has logged out. */
export const publish =
  (
    { media, caption, audience }: Story,
    onProgress: (fraction: number) => void,
  ): AppThunk<Promise<Failure | 'published' | 'dropped'>> =>
  async (dispatch, getState) => {
    const isWanted = untilLogout();
    const userId = selectMyUserId(getState());
    if (userId === null) return 'dropped';
    const wallBefore = getUserWall(userId, LIVE);
    let item: StoryMediaItem;
    try {
      item = await upload(media, userId, { onProgress, isWanted });
    } catch (error) {
      if (!isWanted()) return 'dropped';
      warnBg('story.upload', error);
      return { title: 'Не удалось загрузить', message: uploadFault(error) };
    }
    if (!isWanted()) return 'dropped';
    const text = caption.trim();
    const answer = await publishStory({ ...(text && { text }), media: [item], audience });
    const isOut =
      answer.ok || (answer.error === 'NETWORK' && (await hasCome(userId, text, wallBefore)));
    if (!isWanted()) return 'dropped';
    if (!isOut) {
      return { title: 'Не удалось опубликовать', message: publishStoryError(answer.error) };
    }
    releaseOwnedCopy(media.asset);
    void dispatch(loadStories());
    return 'published';
  };

const LIVE = { live: true };

/** Perhaps only the answer was lost: then there is a new story with this caption. */
const hasCome = async (userId: number, text: string, wallBefore: Promise<Wall | null>) => {
  const [before, after] = await Promise.all([wallBefore, getUserWall(userId, LIVE)]);
  if (!before || !after) return false;
  const known = new Set(before.posts.map(({ id }) => id));
  return after.posts.some((post) => !known.has(post.id) && post.text === text);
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
