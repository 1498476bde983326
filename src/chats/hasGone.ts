import type { UnknownAction } from '@reduxjs/toolkit';

import type { ChatKey } from '@/store/chatKey';

import { chatsActions } from './slice';
import { unreadActions } from './unread/slice';

/** Takes chats off the list, with what is unread in them. */
export const takeOff = (...keys: ChatKey[]) => [
  chatsActions.lost(keys),
  unreadActions.chatsForgotten(keys),
];

/** Whether the chat was deleted or left since the question. Then the answer would bring it back. */
export const hasGone = (key: ChatKey, since: readonly UnknownAction[]) =>
  since.some((action) => chatsActions.lost.match(action) && action.payload.includes(key));
