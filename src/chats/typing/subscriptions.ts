import { Messenger } from '@/lib/messenger';
import { subscribeOnline } from '@/people/online';
import { chatKey, type ChatKey, type ChatRef, type ChatType, parseChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

export const TYPING_SUBSCRIBE_LIMIT = 100;

/** The server forgets them with the connection. */
const typingSubscriptions = new Set<ChatKey>();

/** How often is for the caller to say. */
export const sendTyping =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    // What is sent without a connection goes out with the next one, and would be no news by then.
    if (Messenger.isConnected()) Messenger.send('message', { type: 'typing', chatId, chatType });
  };

/** Lets the server push an open chat's events. */
export const subscribeChat =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    Messenger.send('message', { type: 'subscribeRoom', chatId, chatType });
    if (chatType === 'user') subscribeOnline([chatId]);
  };

/** Chats with people stay subscribed after they are closed, for the chat list. */
export const unsubscribeChat =
  (chatId: number, chatType: ChatType): AppThunk =>
  () => {
    if (chatType === 'user' || chatType === 'group') return;
    Messenger.send('message', { type: 'unsubscribeRoom', chatId, chatType });
  };

const subscribeTyping = (list: ChatRef[]) =>
  Messenger.send('message', { type: 'subscribeChats', data: { list } });

/** Takes the chat list, the most important chats first, or a single chat. */
export const subscribeTypingForChats = (chats: readonly { id: number; type: ChatType }[]) => {
  const fresh = chats
    .filter(({ type }) => type === 'user' || type === 'group')
    .slice(0, TYPING_SUBSCRIBE_LIMIT)
    .filter(({ id, type }) => !typingSubscriptions.has(chatKey(id, type)));
  if (!fresh.length) return;
  for (const { id, type } of fresh) typingSubscriptions.add(chatKey(id, type));
  subscribeTyping(fresh.map(({ id, type }) => ({ chatId: id, chatType: type })));
};

/** For every new connection. */
export const resubscribeTyping = () => {
  if (typingSubscriptions.size) subscribeTyping([...typingSubscriptions].map(parseChatKey));
};

export const clearTypingSubscriptions = () => typingSubscriptions.clear();
