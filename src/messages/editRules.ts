import { mediaAttachments } from './attachments';
import type { Message } from './types';

export const hasEditableMedia = (message: Message) => mediaAttachments(message).length > 0;

/** `anyAuthor` is for channels, whose owner and admins edit each other's posts. */
export const canStartEdit = (
  message: Message,
  myUserId: number | null | undefined,
  { anyAuthor = false } = {},
) => {
  const isSent = message.id > 0 && !message.pending && !message.failed;
  const isMine = message.from != null && message.from === myUserId;
  if (!isSent || message.system || message.deletedAt || !(anyAuthor || isMine)) return false;
  return Boolean(message.text) || hasEditableMedia(message);
};

/** The server answers an edit with a word or with a record. */
export const editSucceeded = (reply: unknown) => {
  if (!reply) return false;
  if (typeof reply === 'string') return reply === 'ok';
  return (reply as { status?: unknown }).status !== false;
};
