import { useClipboard } from '@/bubble/menu/useClipboard';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';

import { authorName, isOwn } from '../authors';
import { formatMessagesForCopy } from './copyFormat';

export const useCopying = (chat: ChatRef) => {
  const store = useAppStore();
  const { copyText, copyImage } = useClipboard();

  const authorOf = (message: Message) => {
    const state = store.getState();
    const ownId = state.auth.userId;
    // Whoever reads the copy elsewhere doesn't know who "Вы" is.
    const ownName = isOwn(message, chat, ownId) && state.users.entities.get(ownId ?? 0)?.name;
    return ownName || authorName(state, message, chatKey(chat.chatId, chat.chatType));
  };

  return {
    copyLink: copyText,
    copyImage,
    copyMessages(messages: readonly Message[]) {
      if (messages.length) copyText(formatMessagesForCopy(messages, authorOf));
    },
  };
};
