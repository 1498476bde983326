import type { ChatPreview } from '@/chats/types';

import type { ChatMessages } from './chatMessages';
import { isPersisted } from './isPersisted';
import { previewOf } from './previewFacts';
import type { Message } from './types';

const isShown = (message: Message) => isPersisted(message) && !message.deletedAt;

/** The preview that a chat's loaded messages give it; null when there is nothing to show. */
export const previewFromTail = (chat: ChatMessages | undefined): ChatPreview | null => {
  const shown = chat?.entities.values().filter(isShown) ?? [];
  const [newest] = shown.sort((a, b) => (b.date || 0) - (a.date || 0) || b.id - a.id);
  return newest ? previewOf(newest) : null;
};
