/** What the viewer shows of one story, for how long, and how it tells its age. */
import { clamp, isPositiveFinite } from '@/lib/numbers';
import { normalizeImageUri } from '@/ui/format/imageUri';

import type { StoryPost } from '../types';

export interface StoryFrame extends Pick<
  StoryPost,
  'id' | 'authorId' | 'text' | 'created' | 'edited'
> {
  kind: 'image' | 'video';
  /** The photo, or the video's poster. */
  imageUrl: string | null;
  /** null while the server is still preparing the video. */
  videoUrl: string | null;
  videoDurationMs: number | null;
}

const STORY_PHOTO_MS = 5000;
/** Longer videos aren't published either. */
export const STORY_VIDEO_MAX_MS = 60_000;

const NO_MEDIA = { kind: 'image', imageUrl: null, videoUrl: null, videoDurationMs: null } as const;

const mediaOf = ({ attachments: [first] }: StoryPost) => {
  if (first?.type === 'image') return { ...NO_MEDIA, imageUrl: normalizeImageUri(first.url) };
  if (first?.type !== 'video') return NO_MEDIA;
  return {
    kind: 'video' as const,
    imageUrl: normalizeImageUri(first.imageUrl),
    videoUrl: first.url ?? null,
    videoDurationMs: first.durationMs ?? null,
  };
};

export const toStoryFrame = (post: StoryPost | null | undefined): StoryFrame | null => {
  if (!post) return null;
  const { id, authorId, text, created, edited } = post;
  return { id, authorId, text, created, edited, ...mediaOf(post) };
};

export const storyDurationMs = (kind: StoryFrame['kind'], videoDurationMs?: number | null) =>
  kind === 'video' && isPositiveFinite(videoDurationMs)
    ? Math.min(videoDurationMs, STORY_VIDEO_MAX_MS)
    : STORY_PHOTO_MS;

/** From 0 to 1, of the progress bar at `index` while that at `current` is playing. */
export const barFill = (index: number, current: number, progress: number) => {
  'worklet';
  if (index !== current) return index < current ? 1 : 0;
  return clamp(progress, 0, 1);
};

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** `created` and `edited` in seconds, `now` in milliseconds. */
export const formatStoryAge = (created: number, edited = 0, now = Date.now()) =>
  ageText(Math.floor(now / 1000) - created) + (edited > 0 ? ' · изменено' : '');

const ageText = (age: number) => {
  if (age < MINUTE) return 'только что';
  if (age < HOUR) return `${Math.floor(age / MINUTE)} мин назад`;
  if (age < DAY) return `${Math.floor(age / HOUR)} ч назад`;
  const days = Math.floor(age / DAY);
  return days === 1 ? 'вчера' : `${days} дн назад`;
};
