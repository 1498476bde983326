import { asId, asOneOf } from '@/lib/readers';

/** `external-resource` is the comment thread of a post or a story; its chat id is the post's id. */
const CHAT_TYPES = ['user', 'group', 'channel', 'bot', 'external-resource'] as const;
export type ChatType = (typeof CHAT_TYPES)[number];

/** Names one chat in every per-chat map of the store, for example `user:42`. */
export type ChatKey = `${ChatType}:${number}`;

export interface ChatRef {
  chatId: number;
  chatType: ChatType;
}

export const asChatType = asOneOf(...CHAT_TYPES);
/** How records from the server name a chat. */
export const chatFields = { chatId: asId, chatType: asChatType };

export const chatKey = (chatId: number, chatType: ChatType): ChatKey => `${chatType}:${chatId}`;

export const parseChatKey = (key: ChatKey): ChatRef => {
  const colon = key.indexOf(':');
  return {
    chatType: key.slice(0, colon) as ChatType,
    chatId: Number(key.slice(colon + 1)),
  };
};

/** Channels and comment threads never raise the number of unread chats on the badge. */
export const isBadgeCountableChatKey = (key: ChatKey) =>
  !key.startsWith('external-resource:') && !key.startsWith('channel:');
