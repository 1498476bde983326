import type { ChatPreview } from '@/chats/types';

import type { ChatMessages } from './chatMessages';
import { previewOf } from './previewFacts';
import type { Message } from './types';

const isSent = ({ id, pending, failed, deletedAt }: Message) =>
  id > 0 && !pending && !failed && !deletedAt;

/** The preview that a chat's loaded messages give it; null when there is nothing to show. */
export const previewFromTail = (chat: ChatMessages | undefined): ChatPreview | null => {
  const sent = chat?.entities.values().filter(isSent) ?? [];
  const [newest] = sent.sort((a, b) => (b.date || 0) - (a.date || 0) || b.id - a.id);
  return newest ? previewOf(newest) : null;
};
