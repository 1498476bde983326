import { isPersisted } from '@/messages/isPersisted';
import type { Message } from '@/messages/types';

/** Everybody their own messages, and whoever runs the chat all of them. */
export const canDelete = (message: Message, ownId: number | null, mayDeleteOthers = false) => {
  if (!isPersisted(message) || message.deletedAt || message.system) return false;
  return mayDeleteOthers || (message.from != null && message.from === ownId);
};
