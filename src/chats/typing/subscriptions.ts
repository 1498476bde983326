import { Messenger } from '@/lib/messenger';
import { notice } from '@/lib/request';
import { subscribeOnline } from '@/people/online';
import { chatKey, type ChatKey, type ChatRef, type ChatType } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

export const TYPING_SUBSCRIBE_LIMIT = 100;

/** Only these tell who is typing without being open. */
interface TypingChat extends ChatRef {
  chatType: 'user' | 'group';
}

/** The server forgets them with the connection. */
const typingSubscriptions = new Map<ChatKey, TypingChat>();

/** How often is for the caller to say. */
export const sendTyping =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    // What is sent without a connection goes out with the next one, and would be no news by then.
    if (Messenger.isConnected()) notice('typing', { chatId, chatType });
  };

/** Lets the server push an open chat's events. */
export const subscribeChat =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    notice('subscribeRoom', { chatId, chatType });
    if (chatType === 'user') subscribeOnline([chatId]);
  };

/** Chats with people stay subscribed after they are closed, for the chat list. */
export const unsubscribeChat =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    if (chatType === 'user' || chatType === 'group') return;
    notice('unsubscribeRoom', { chatId, chatType });
  };

const subscribeTyping = (list: TypingChat[]) => notice('subscribeChats', { data: { list } });

/** Takes the chat list, the most important chats first, or a single chat. */
export const subscribeTypingForChats = (chats: readonly { id: number; type: ChatType }[]) => {
  const fresh = chats
    .flatMap(({ id: chatId, type: chatType }) =>
      chatType === 'user' || chatType === 'group' ? [{ chatId, chatType }] : [],
    )
    .slice(0, TYPING_SUBSCRIBE_LIMIT)
    .filter(({ chatId, chatType }) => !typingSubscriptions.has(chatKey(chatId, chatType)));
  if (!fresh.length) return;
  for (const chat of fresh) typingSubscriptions.set(chatKey(chat.chatId, chat.chatType), chat);
  subscribeTyping(fresh);
};

/** For every new connection. */
export const resubscribeTyping = () => {
  if (typingSubscriptions.size) subscribeTyping([...typingSubscriptions.values()]);
};

export const clearTypingSubscriptions = () => typingSubscriptions.clear();
atLogout('typing', clearTypingSubscriptions);
