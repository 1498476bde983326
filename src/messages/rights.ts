/** What may be done with a message, and by whom. */
import { mediaAttachments } from './attachments';
import type { Message } from './types';

/** The server has it. */
export const isPersisted = ({ id, pending, failed }: Message) => id > 0 && !pending && !failed;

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

/** Everybody their own messages, and whoever runs the chat all of them. */
export const canDelete = (message: Message, ownId: number | null, mayDeleteOthers = false) => {
  if (!isPersisted(message) || message.deletedAt || message.system) return false;
  return mayDeleteOthers || (message.from != null && message.from === ownId);
};
