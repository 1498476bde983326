import type { ChatPreview, MediaCounts } from '@/chats/types';
import { recordsOf } from '@/lib/readers';

import { mediaAttachments } from './attachments';
import { decodeEntities } from './decodeEntities';
import type { Attachment, Message } from './types';

/** The first kind that a message holds names it, wherever it stands in the list. */
const ATTACHMENT_LABELS: [Attachment['type'], string][] = [
  ['image', '📷 Фото'],
  ['video', '📹 Видео'],
  ['audio', '🎤 Голосовое сообщение'],
  ['videoNote', '📹 Видеосообщение'],
];

export const attachmentLabel = (attachments: readonly Attachment[] | null | undefined) => {
  const items = recordsOf(attachments);
  if (!items.length) return null;
  const named = ATTACHMENT_LABELS.find(([type]) => items.some((item) => item.type === type));
  return named ? named[1] : '📎 Вложение';
};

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

/** What the bar over the composer shows while a message is edited. */
export const editPreviewText = (message: Message) =>
  decodeEntities(message.text) ||
  (attachmentLabel(message.attachments) ?? attachmentLabel(mediaAttachments(message)) ?? '');

/** A message in one line: in quotes, bars and copied text. */
export const quotedPreviewText = ({ deletedAt, text, attachments }: Message): string => {
  if (deletedAt) return 'Сообщение удалено';
  return decodeEntities(text?.trim()) || (attachmentLabel(attachments) ?? 'Сообщение');
};
