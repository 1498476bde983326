/** What one may publish as a story, and how a picked photo or video goes from one screen to the next. */
import { isPositiveFinite } from '@/lib/numbers';
import { asFilledText, asJsonOf, asOneOf, asRecord, type Reader } from '@/lib/readers';
import type { LocalAsset } from '@/media/uploads/assets';

import type { StoryAudience } from '../types';
import { STORY_VIDEO_MAX_MS } from '../viewer/frames';

export interface StoryMediaParam {
  kind: 'image' | 'video';
  /** Of a video, where it is known. */
  durationMs?: number;
  asset: LocalAsset;
}

/** What the two steps hand each other as parameters of their routes. */
export interface StoryDraft {
  /** Encoded. */
  media?: string;
  caption?: string;
  audience?: string;
}

export const STORY_CAPTION_MAX = 200;
/** How many characters are left when the counter begins to show. */
export const STORY_COUNTER_FROM = 20;

export const DEFAULT_STORY_AUDIENCE: StoryAudience = 'everyone';

export const isStoryAudience = (value: unknown): value is StoryAudience =>
  value === 'everyone' || value === 'contacts';

export const encodeStoryMedia = (media: StoryMediaParam) => JSON.stringify(media);

const asKind = asOneOf('image', 'video');
const asFile = asRecord({
  uri: asFilledText,
  kind: asKind,
  name: asFilledText,
  mime: asFilledText,
});

/** Without `ownedCopy`: a link could have any file deleted with it. */
const asAsset: Reader<LocalAsset> = (value) => {
  const file = asFile(value);
  if (!file) return undefined;
  const { size, width, height } = value as Record<string, unknown>;
  return {
    ...file,
    ...(isPositiveFinite(size) && { size }),
    ...(isPositiveFinite(width) && isPositiveFinite(height) && { width, height }),
  };
};

const asStoryMedia: Reader<StoryMediaParam> = (value) => {
  const media = asRecord({ kind: asKind, asset: asAsset })(value);
  if (!media) return undefined;
  const { durationMs } = value as Record<string, unknown>;
  return { ...media, ...(isPositiveFinite(durationMs) && { durationMs }) };
};

export const decodeStoryMedia = (text: unknown) => asJsonOf(asStoryMedia)(text) ?? null;

/** In characters as people count them, nearly: an emoji may be made of several. */
export const captionLeft = (caption: string) => STORY_CAPTION_MAX - [...caption].length;

export const showsCounter = (caption: string) => captionLeft(caption) <= STORY_COUNTER_FROM;

const BLOCK_TEXTS = {
  'no-media': 'Выберите фото или видео',
  'video-too-long': 'Видео длиннее 60 секунд — выберите покороче',
  'caption-too-long': `Подпись длиннее ${STORY_CAPTION_MAX} символов`,
};

export type StoryBlockReason = keyof typeof BLOCK_TEXTS;

export const storyBlockText = (reason: StoryBlockReason) => BLOCK_TEXTS[reason];

export const storyBlockReason = (
  media: StoryMediaParam | null,
  caption: string,
): StoryBlockReason | null => {
  if (!media) return 'no-media';
  const { kind, durationMs = 0 } = media;
  if (kind === 'video' && durationMs > STORY_VIDEO_MAX_MS) return 'video-too-long';
  return captionLeft(caption) < 0 ? 'caption-too-long' : null;
};
