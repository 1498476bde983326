import { deleteChannelPost } from '@/channels/requests';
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
import { videoIdOf } from '@/messages/attachments';
import { editMessage } from '@/messages/requests';
import type { Attachment } from '@/messages/types';
import { selectMyUserId } from '@/session/selectors';
import type { Brought } from '@/store/change';
import { make } from '@/store/making';
import { untilLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';
import { normalizeImageUri } from '@/ui/format/imageUri';

import { askForWall, publishStory, publishStoryError } from '../requests';
import { loadStories } from '../row/loadStories';
import type { StoryAudience, StoryMediaItem, StoryPost } from '../types';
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
    const words = { text: caption.trim(), audience };

    /** Each attempt uploads the file anew: by it, its story can be told from all others. */
    let item: StoryMediaItem;
    const send: AppThunk<Promise<Brought<object>>> = async (...store) => {
      item = await upload(media, userId, { onProgress, isWanted });
      if (!isWanted()) throw new Error('logged out');
      return publishStory({ ...words, text: words.text || undefined, media: [item] })(...store);
    };
    const search = async (): Promise<Unheard | null | undefined> => {
      const { wall, isUnexplained } = await askForWall(userId, { live: true });
      // Some servers refuse the wall of somebody without stories.
      if (!wall && !isUnexplained) return undefined;
      const post = wall?.posts.find(({ attachments: [shown] }) => shown && isFile(shown, item));
      return post ? { post, words } : null;
    };
    // It is the same story as long as it is the same file.
    const story = ['publishStory', media.asset.uri];
    const adopt = (found: Unheard) => Promise.resolve(dispatch(correct(found, words)));
    let outcome;
    try {
      outcome = await dispatch(make(story, send, () => search, adopt));
    } catch (error) {
      if (!isWanted()) return 'dropped';
      warnBg('story.upload', error);
      return { title: 'Не удалось загрузить', message: uploadFault(error) };
    }
    if (!isWanted() || !outcome) return 'dropped';
    if (!outcome.ok) {
      return { title: 'Не удалось опубликовать', message: publishStoryError(outcome.code) };
    }
    releaseOwnedCopy(media.asset);
    void dispatch(loadStories());
    return 'published';
  };

interface Words {
  text: string;
  audience: StoryAudience;
}

/** A story that is out although nobody said so, and what was sent with it. */
interface Unheard {
  post: StoryPost;
  words: Words;
}

/** Whether a wall shows what was uploaded. */
const isFile = (shown: Attachment, item: StoryMediaItem) =>
  shown.type === 'video' && item.type === 'video'
    ? videoIdOf(shown) === item.videoId
    : shown.type === 'image' &&
      item.type === 'image' &&
      normalizeImageUri(shown.url) === normalizeImageUri(item.url);

/** The caption may have been corrected since. One that is for other eyes by now makes room for a new one. */
const correct =
  ({ post, words }: Unheard, wanted: Words): AppThunk<Promise<object | null | undefined>> =>
  async (dispatch) => {
    if (words.audience !== wanted.audience) {
      const deletion = await dispatch(deleteChannelPost(post.id));
      return deletion?.ok ? null : undefined;
    }
    if (words.text === wanted.text) return {};
    const edit = editMessage(post.id, wanted.text, [], { allowEmpty: true });
    return (await dispatch(edit)) ? {} : undefined;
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
