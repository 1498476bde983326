import { keepTrying } from '@/lib/keepTrying';
import type { ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { refreshOlder, refreshTail } from './refreshPages';
import { syncChat } from './syncChats';

/** Brings a loaded chat up to date: what it missed, and what changed in its newest messages. Tells whether that worked. */
export const catchUpChat =
  (chatId: number, chatType: ChatType): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const steps = await Promise.all([
      dispatch(syncChat(chatId, chatType)),
      dispatch(refreshTail(chatId, chatType)),
    ]);
    return steps.every(Boolean);
  };

/**
 * Does that for a chat that is open, however many answers get lost, tells when it is done, and then compares
 * the chat's older messages. Returns how to stop.
 */
export const keepCatchingUp =
  (chatId: number, chatType: ChatType, onCaughtUp?: () => void): AppThunk<() => void> =>
  (dispatch) =>
    keepTrying(async () => {
      if (!(await dispatch(catchUpChat(chatId, chatType)))) return false;
      onCaughtUp?.();
      return dispatch(refreshOlder(chatId, chatType));
    });
