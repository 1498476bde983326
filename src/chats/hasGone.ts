import type { UnknownAction } from '@reduxjs/toolkit';

import { type ChatKey, parseChatKey } from '@/store/chatKey';

import { chatsActions } from './slice';
import { unreadActions } from './unread/slice';

const removal = (key: ChatKey) => {
  const { chatId, chatType } = parseChatKey(key);
  if (chatType === 'group') return chatsActions.removeRoom(chatId);
  if (chatType === 'channel') return chatsActions.removeChannel(chatId);
  return chatsActions.dialogLost(key);
};

/** Takes chats off the list, with what is unread in them. */
export const takeOff = (...keys: ChatKey[]) => [
  ...keys.map(removal),
  unreadActions.chatsForgotten(keys),
];

/** Whether the chat was deleted or left since the question. Then the answer would bring it back. */
export const hasGone = (key: ChatKey, since: readonly UnknownAction[]) => {
  const { type, payload } = removal(key);
  return since.some((action) => action.type === type && action.payload === payload);
};
