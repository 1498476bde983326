import { decodeEntities } from '@/messages/decodeEntities';
import { attachmentLabel } from '@/messages/labels';
import type { Message } from '@/messages/types';

/** A message in one line: in quotes, bars and copied text. */
export const quotedPreviewText = ({ deletedAt, text, attachments }: Message): string => {
  if (deletedAt) return 'Сообщение удалено';
  return decodeEntities(text?.trim()) || (attachmentLabel(attachments) ?? 'Сообщение');
};
