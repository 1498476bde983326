import { decodeEntities } from '@/messages/decodeEntities';
import { firstLink } from '@/messages/text/links';

import { historyPage } from './pages';
import type { Chat, StoredMessage } from './records';

/** So many messages are looked through for a page; in a chat that is mostly talk it may well be empty. */
const SEARCHED = 500;

const holds = {
  media: ({ attachments }: StoredMessage) =>
    !!attachments?.some(({ type }) => type === 'image' || type === 'video'),
  voice: ({ attachments }: StoredMessage) => !!attachments?.some(({ type }) => type === 'audio'),
  links: ({ text, entities }: StoredMessage) =>
    !!firstLink(decodeEntities(text)) || !!entities?.some(({ type }) => type === 'text_url'),
};

export type MediaCategory = keyof typeof holds;

/** What the chat holds of a kind, newest first, before the message `before` or from the newest one on. */
export const mediaPage = (
  chat: Chat,
  viewer: number,
  category: MediaCategory,
  before: number,
  limit: number,
) => {
  const searched = historyPage(chat, viewer, before, SEARCHED).reverse();
  const found = searched.filter(holds[category]).slice(0, limit);
  const last = found.length === limit ? found.at(-1) : searched.at(-1);
  const hasOlder = !!last && historyPage(chat, viewer, last.id, 1).length > 0;
  return { found, nextCursor: hasOlder ? last.id : null };
};
