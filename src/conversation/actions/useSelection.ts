import { router } from 'expo-router';
import { useState } from 'react';

import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppStore } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { useKeyboardSafeSheet } from '@/ui/sheet';

export interface Selection {
  chat: ChatRef;
  clear: () => void;
  copy: () => void;
  forward: () => void;
  /** Asks first. */
  remove: () => void;
}

interface SelectionTools {
  copyMessages: (messages: readonly Message[]) => void;
  deleteMessages: (ids: readonly number[]) => Promise<void>;
}

/** Those that are loaded. */
export const selectedMessages = (state: RootState, chat: ChatRef, ids: readonly number[]) => {
  const { entities } = selectLoadedChat(chatKey(chat.chatId, chat.chatType))(state);
  return ids.map((id) => entities.get(id)).filter((message) => message !== undefined);
};

/** Messages are being selected while there is one. */
export const useSelection = (chat: ChatRef, { copyMessages, deleteMessages }: SelectionTools) => {
  const store = useAppStore();
  const show = useKeyboardSafeSheet();
  const [selectedIds, setSelectedIds] = useState<readonly number[]>([]);

  const clear = () => setSelectedIds([]);
  const messages = () => selectedMessages(store.getState(), chat, selectedIds);
  const removeAll = async () => {
    await deleteMessages(messages().map(({ id }) => id));
    clear();
  };

  const selection: Selection = {
    chat,
    clear,
    copy() {
      copyMessages(messages());
      clear();
    },
    forward() {
      const from = chatKey(chat.chatId, chat.chatType);
      clear();
      router.push({ pathname: '/(app)/forward', params: { ids: selectedIds.join(), from } });
    },
    remove() {
      const { length } = messages();
      if (!length) return;
      show(`Удалить выбранные сообщения (${length})?`, undefined, [
        { text: 'Удалить', style: 'destructive', onPress: () => void removeAll() },
        { text: 'Отмена', style: 'cancel' },
      ]);
    },
  };
  return {
    selectedIds,
    selection,
    start: (id: number) => setSelectedIds([id]),
    toggle: (id: number) =>
      setSelectedIds((ids) =>
        ids.includes(id) ? ids.filter((selected) => selected !== id) : [...ids, id],
      ),
  };
};
