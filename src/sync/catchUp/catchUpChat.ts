import type { ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { refreshTail } from './refreshTail';
import { syncChat } from './syncChats';

/** Brings a loaded chat up to date: what it missed, and what changed in its newest messages. */
export const catchUpChat =
  (chatId: number, chatType: ChatType): AppThunk<Promise<void>> =>
  async (dispatch) => {
    await Promise.all([
      dispatch(syncChat(chatId, chatType)),
      dispatch(refreshTail(chatId, chatType)),
    ]);
  };
