import { keepTrying } from '@/lib/keepTrying';
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { rememberedCursor } from './cursors';
import { refreshOlder, refreshTail } from './refreshPages';
import { startAfresh, syncChat } from './syncChats';

/** Brings a loaded chat up to date: what it missed, and what changed in its newest messages. Tells whether that worked. */
export const catchUpChat =
  (chatId: number, chatType: ChatType): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const steps = await Promise.all([
      dispatch(syncChat(chatId, chatType)),
      dispatch(refreshTail(chatId, chatType)),
    ]);
    if (!steps.every(Boolean)) return false;
    // The server can't tell what was missed, and the newest page doesn't reach back to it.
    if (rememberedCursor(chatKey(chatId, chatType))) {
      await dispatch(startAfresh({ chatId, chatType }));
    }
    return true;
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
