import { copyImage } from '@/media/copyImage';
import { isBotAuthored } from '@/messages/forwards';
import type { ImageAttachment, Message } from '@/messages/types';
import type { ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { copyText } from '../copyText';
import { formatMessagesForCopy } from './copyFormat';

/** Each tells when it didn't work. */
export const useCopying = ({ chatId, chatType }: ChatRef, title: string) => {
  const store = useAppStore();
  const show = useKeyboardSafeSheet();

  const authorOf = (message: Message) => {
    const { users, auth } = store.getState();
    const { from } = message;
    if (chatType === 'bot' && isBotAuthored(message, chatId, auth.userId)) return title;
    const name = from == null ? undefined : users.entities.get(from)?.name;
    if (name) return name;
    if (from != null && from === auth.userId) return 'Вы';
    return chatType === 'user' ? title : 'Пользователь';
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
