import { isBotAuthored } from '@/messages/forwards';
import type { Message } from '@/messages/types';
import { type ChatKey, parseChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

/** As the bars over the composer name the author of a message in that chat. */
export const authorName = (
  { auth, chats, users }: RootState,
  message: Message,
  key: ChatKey,
): string | null | undefined => {
  const { chatType, chatId } = parseChatKey(key);
  if (chatType === 'channel') return chats.channels[chatId]?.title;
  if (chatType === 'bot' && isBotAuthored(message, chatId, auth.userId)) {
    return chats.bots[chatId]?.name;
  }
  if (message.from == null) return undefined;
  return message.from === auth.userId ? 'Вы' : users.entities.get(message.from)?.name;
};
