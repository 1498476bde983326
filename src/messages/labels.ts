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

/** What the bar over the composer shows while a message is edited. */
export const editPreviewText = (message: Message) =>
  decodeEntities(message.text) ||
  (attachmentLabel(message.attachments) ?? attachmentLabel(mediaAttachments(message)) ?? '');

/** A message in one line: in quotes, bars and copied text. */
export const quotedPreviewText = ({ deletedAt, text, attachments }: Message): string => {
  if (deletedAt) return 'Сообщение удалено';
  return decodeEntities(text?.trim()) || (attachmentLabel(attachments) ?? 'Сообщение');
};
