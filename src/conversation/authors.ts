/*
 * Decides whose message one is and what name to print for it. The first two functions compare ids
 * only; knownAuthorName goes on to look the name up in the state and may come back empty-handed,
 * and authorName wraps it with a fallback for quotes.
 */
import { selectChatFace } from '@/chats/chatFace';
import { isBotAuthored } from '@/messages/forwards';
import type { Message } from '@/messages/types';
import { parseChatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { chatTitle } from './header/chatIdentity';

/**
 * A missing sender is not own, even when ownId is null too. In a bot chat the reader's id is not
 * enough: isBotAuthored can still give the message to the bot.
 */
export const isOwn = (message: Message, { chatId, chatType }: ChatRef, ownId: number | null) =>
  message.from != null &&
  message.from === ownId &&
  !(chatType === 'bot' && isBotAuthored(message, chatId, ownId));

/** Where several people write, each message but the reader's own says who wrote it. */
export const showsAuthor = ({ from }: Message, { chatType }: ChatRef, ownId: number | null) =>
  (chatType === 'group' || chatType === 'external-resource') && (from ?? 0) > 0 && from !== ownId;

/** Nothing for somebody without a name. */
export const knownAuthorName = (
  state: RootState,
  message: Message,
  key: ChatKey,
): string | null | undefined => {
  const chat = parseChatKey(key);
  const ownId = state.auth.userId;
  const isByBot = chat.chatType === 'bot' && isBotAuthored(message, chat.chatId, ownId);
  // Checked before isOwn, so the reader's own post in a channel bears the channel's title, not
  // «Вы».
  if (chat.chatType === 'channel' || isByBot) return selectChatFace(state, chat).title;
  if (isOwn(message, chat, ownId)) return 'Вы';
  return state.users.entities.get(message.from ?? 0)?.name;
};

/** As a quote of the message names its author. */
export const authorName = (state: RootState, message: Message, key: ChatKey) => {
  const chat = parseChatKey(key);
  // The fallback hangs on ||, so an empty name is replaced just like a missing one.
  const isOneToOne = chat.chatType === 'user' || chat.chatType === 'bot';
  return (
    knownAuthorName(state, message, key) || (isOneToOne ? chatTitle(state, chat) : 'Пользователь')
  );
};
