import type { UnknownAction } from '@reduxjs/toolkit';

import type { ChatKey } from '@/store/chatKey';

import { chatsActions } from './slice';

/** Whether the chat was deleted or left since the question. Then the answer would bring it back. */
export const hasGone = (key: ChatKey, since: readonly UnknownAction[]) =>
  since.some((action) => chatsActions.lost.match(action) && action.payload.includes(key));
