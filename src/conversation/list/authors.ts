import { isBotAuthored } from '@/messages/forwards';
import type { Message } from '@/messages/types';
import type { ChatRef } from '@/store/chatKey';

export const isOwn = (message: Message, { chatId, chatType }: ChatRef, ownId: number | null) =>
  message.from != null &&
  message.from === ownId &&
  !(chatType === 'bot' && isBotAuthored(message, chatId, ownId));

/** Where several people write, each message but the reader's own says who wrote it. */
export const showsAuthor = ({ from }: Message, { chatType }: ChatRef, ownId: number | null) =>
  (chatType === 'group' || chatType === 'external-resource') && (from ?? 0) > 0 && from !== ownId;
