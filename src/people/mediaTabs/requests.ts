import { asNumber, orNull } from '@/lib/readers';
import { request } from '@/lib/request';
import { asMessages } from '@/messages/readers';
import type { Message } from '@/messages/types';

import type { ChatMediaCategory } from './tabs';

export interface MediaChat {
  chatId: number;
  chatType: 'user' | 'group';
}

export interface ChatMediaPage {
  /** Newest first. None may be on a page while the cursor points further back. */
  items: Message[];
  /** Null when there is nothing older. */
  nextCursor: number | null;
}

export const MEDIA_PAGE = 30 as const;

/** Null until the server has decided. */
export const loadChatMedia = async (
  chat: MediaChat,
  category: ChatMediaCategory,
  fromOffset: number,
): Promise<ChatMediaPage | null> => {
  const { chatId, chatType } = chat;
  const fields = { chatId, chatType, category, fromOffset, limit: MEDIA_PAGE };
  const { fields: page, decided } = await request('getChatMedia', fields);
  if (!decided) return null;
  const items = asMessages(page.items);
  return { items: items ?? [], nextCursor: items ? orNull(asNumber)(page.nextCursor) : null };
};
