import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';

const TYPES: unknown[] = [
  'user',
  'group',
  'channel',
  'bot',
  'external-resource',
] satisfies ChatType[];

/** The chats that a reply lists. A refusal isn't a list and says nothing about any chat: null. */
export const chatKeysFromList = (reply: unknown): ChatKey[] | null => {
  if (!Array.isArray(reply)) return null;
  return reply
    .filter((entry) => typeof entry?.chatId === 'number' && TYPES.includes(entry.chatType))
    .map(({ chatId, chatType }) => chatKey(chatId, chatType));
};
