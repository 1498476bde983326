import { copyText } from '@/lib/copyText';
import { copyImage } from '@/media/actions/mediaActions';
import type { ImageAttachment, Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { authorName, isOwn } from '../authors';
import { formatMessagesForCopy } from './copyFormat';

/** Each tells when it didn't work. */
export const useCopying = (chat: ChatRef) => {
  const store = useAppStore();
  const show = useKeyboardSafeSheet();

  const authorOf = (message: Message) => {
    const state = store.getState();
    const ownId = state.auth.userId;
    // Whoever reads the copy elsewhere doesn't know who "Вы" is.
    const ownName = isOwn(message, chat, ownId) && state.users.entities.get(ownId ?? 0)?.name;
    return ownName || authorName(state, message, chatKey(chat.chatId, chat.chatType));
  };

  const copy = async (text: string) => {
    if (!(await copyText(text))) show('Не удалось скопировать', 'Нет доступа к буферу обмена.');
  };
  return {
    copyLink: (link: string) => void copy(link),
    copyMessages(messages: readonly Message[]) {
      if (messages.length) void copy(formatMessagesForCopy(messages, authorOf));
    },
    async copyImage(image: ImageAttachment) {
      if ((await copyImage(image)) === 'ok') return;
      show('Не удалось скопировать', 'Изображение недоступно. Попробуйте ещё раз.');
    },
  };
};
