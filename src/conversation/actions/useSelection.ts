import { useState } from 'react';
import { shallowEqual } from 'react-redux';

import { openForwarding } from '@/bubble/menu/openScreens';
import { selectChatMember } from '@/chats/member/selectors';
import { canDelete } from '@/messages/rights';
import { selectLoadedChat } from '@/messages/selectors';
import type { Message } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector, useAppStore } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { confirmButtons } from '@/ui/sheet/buttons';

export interface Selection {
  /** The user may delete all of them. */
  mayRemove: boolean;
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
const selectedMessages = (state: RootState, chat: ChatRef, ids: readonly number[]) => {
  const { entities } = selectLoadedChat(chatKey(chat.chatId, chat.chatType))(state);
  return ids.map((id) => entities.get(id)).filter((message) => message !== undefined);
};

const mayRemoveAll = (state: RootState, chat: ChatRef, ids: readonly number[]) => {
  const messages = selectedMessages(state, chat, ids);
  const member = selectChatMember(chatKey(chat.chatId, chat.chatType))(state);
  return (
    messages.length > 0 &&
    messages.every((message) => canDelete(message, state.auth.userId, member?.canDeleteMessages))
  );
};

/** Messages are being selected while there is one. */
export const useSelection = (chat: ChatRef, { copyMessages, deleteMessages }: SelectionTools) => {
  const store = useAppStore();
  const show = useKeyboardSafeSheet();
  const [chosenIds, setChosenIds] = useState<readonly number[]>([]);
  // Others may delete a message while it is selected.
  const selectedIds = useAppSelector(
    (state) => selectedMessages(state, chat, chosenIds).map(({ id }) => id),
    shallowEqual,
  );

  const mayRemove = useAppSelector((state) => mayRemoveAll(state, chat, selectedIds));

  const clear = () => setChosenIds([]);
  const messages = () => selectedMessages(store.getState(), chat, selectedIds);
  const removeAll = async () => {
    await deleteMessages(messages().map(({ id }) => id));
    clear();
  };

  const selection: Selection = {
    mayRemove,
    clear,
    copy() {
      copyMessages(messages());
      clear();
    },
    forward() {
      const from = chatKey(chat.chatId, chat.chatType);
      clear();
      openForwarding(from, selectedIds);
    },
    remove() {
      const { length } = messages();
      if (!length) return;
      show(
        `Удалить выбранные сообщения (${length})?`,
        undefined,
        confirmButtons('Удалить', () => void removeAll()),
      );
    },
  };
  return {
    selectedIds,
    selection,
    start: (id: number) => setChosenIds([id]),
    toggle: (id: number) =>
      setChosenIds((ids) =>
        ids.includes(id) ? ids.filter((selected) => selected !== id) : [...ids, id],
      ),
  };
};
