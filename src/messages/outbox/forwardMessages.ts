/*
 * Forwards messages by giving their server ids to `sendMessage`, along with quotes built here that
 * stand in the chat until the server's copy comes. What cannot be forwarded is sorted out first;
 * then each remaining message has its content copied and its origin added from the state at that
 * moment. Ids and quotes come from the same filtered list, so they match by position.
 */
import { selectChatFace } from '@/chats/chatFace';
import { type ChatKey, type ChatType, parseChatKey } from '@/store/chatKey';
import type { AppThunk, RootState } from '@/store/types';

import { audioAttachment, mediaAttachments } from '../attachments';
import { isBotAuthored } from '../forwards';
import type { ForwardAttachment, Message } from '../types';
import { sendMessage, type SendOptions } from './sendMessage';

/** Whom the quote names: a channel for all its posts, a bot for what it wrote itself, else the author. */
const originOf = (
  message: Message,
  source: ChatKey | undefined,
  state: RootState,
): Pick<ForwardAttachment, 'user' | 'channel' | 'bot'> => {
  const chat = source && parseChatKey(source);
  // In a chat with a bot, the user's own messages are not the bot's: they fall through to the
  // author below.
  const isByBot =
    chat?.chatType === 'bot' && isBotAuthored(message, chat.chatId, state.auth.userId);
  if (chat && (isByBot || chat.chatType === 'channel')) {
    const { chatId: id } = chat;
    const title = selectChatFace(state, chat).title || undefined;
    return {
      user: { name: title },
      ...(isByBot ? { bot: { id, name: title } } : { channel: { id, title } }),
    };
  }
  const author = message.from ?? undefined;
  const name = state.users.entities.get(author ?? 0)?.name ?? undefined;
  return { user: { id: author, name } };
};

/** How the forwarded message looks until the server's copy comes. */
const quoteOf = (message: Message, source: ChatKey | undefined, state: RootState) => {
  const audio = audioAttachment(message);
  const media = [...mediaAttachments(message), ...(audio ? [audio] : [])];
  const { text = '', date } = message;
  const content = { text, date, media: media.length ? media : undefined };
  const quote: ForwardAttachment = { type: 'forward', message: content };
  return { ...quote, ...originOf(message, source, state) };
};

/** `source` is the chat that they stand in. */
export const forwardMessages =
  (
    chatId: number,
    chatType: ChatType,
    messages: readonly Message[],
    {
      sourceKey,
      ...options
    }: Pick<SendOptions, 'silent' | 'noDraft'> & { sourceKey?: ChatKey } = {},
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Unsent messages have ids below zero, which the server can't look up. Of the ids -5, 7
    // (deleted) and 9 only 9 is forwarded; when none is left, nothing is sent.
    const sent = messages.filter(({ id, deletedAt }) => id > 0 && !deletedAt);
    if (!sent.length) return;
    const ids = sent.map(({ id }) => id);
    const attachments = sent.map((message) => quoteOf(message, sourceKey, getState()));
    await dispatch(
      sendMessage(chatId, chatType, '', { ...options, forward: { ids, attachments } }),
    );
  };
