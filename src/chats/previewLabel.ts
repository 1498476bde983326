import { decodeEntities } from '@/messages/decodeEntities';

import type { ChatPreview, MediaCounts } from './types';

const countOf = (value: unknown) => (typeof value === 'number' && value > 0 ? value : 0);

const mediaPreviewLabel = (counts: MediaCounts | null | undefined) => {
  const images = countOf(counts?.image);
  const videos = countOf(counts?.video);
  if (images && videos) return `📷 ${images} фото и ${videos} видео`;
  if (images) return images === 1 ? '📷 Фото' : `📷 ${images} фото`;
  if (videos) return videos === 1 ? '📹 Видео' : `📹 ${videos} видео`;
  if (countOf(counts?.videoNote)) return '⭕ Кружок';
  return countOf(counts?.audio) ? '🎤 Голосовое сообщение' : null;
};

const forwardPreviewLabel = (count: number | null | undefined) => {
  if (!countOf(count)) return null;
  return count === 1 ? 'Пересланное сообщение' : 'Пересланные сообщения';
};

const sharePreviewLabel = (postId: number | null | undefined) =>
  postId ? 'Пересланная публикация' : null;

const callPreviewLabel = (media: ChatPreview['call']) =>
  media ? `📞 ${media === 'video' ? 'Видеозвонок' : 'Аудиозвонок'}` : null;

/** The text of a message in the chat list and in notifications. */
export const previewLabel = (
  preview: Pick<ChatPreview, 'text' | 'media' | 'forward' | 'postId' | 'call'> | null | undefined,
) =>
  decodeEntities(preview?.text) ||
  (mediaPreviewLabel(preview?.media) ??
    forwardPreviewLabel(preview?.forward) ??
    sharePreviewLabel(preview?.postId) ??
    callPreviewLabel(preview?.call) ??
    '');
