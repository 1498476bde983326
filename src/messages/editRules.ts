import { mediaAttachments } from './attachments';
import { isPersisted } from './isPersisted';
import type { Message } from './types';

export const hasEditableMedia = (message: Message) => mediaAttachments(message).length > 0;

/** `anyAuthor` is for channels, whose owner and admins edit each other's posts. */
export const canStartEdit = (
  message: Message,
  myUserId: number | null | undefined,
  { anyAuthor = false } = {},
) => {
  if (!isPersisted(message) || message.system || message.deletedAt) return false;
  const isMine = message.from != null && message.from === myUserId;
  return (anyAuthor || isMine) && (Boolean(message.text) || hasEditableMedia(message));
};

/** The server answers an edit with a word or with a record. */
export const editSucceeded = (reply: unknown) => {
  if (!reply) return false;
  if (typeof reply === 'string') return reply === 'ok';
  return (reply as { status?: unknown }).status !== false;
};
