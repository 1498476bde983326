import { keepTrying } from '@/lib/keepTrying';
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { rememberedCursor } from './cursors';
import { doubtAll } from './doubts';
import { refreshTail } from './refreshPages';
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

/** Does that for an open chat, however many answers get lost, and tells when it is done. Returns how to stop. */
export const keepCatchingUp =
  (chatId: number, chatType: ChatType, onCaughtUp?: () => void): AppThunk<() => void> =>
  (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    // Of changes in a channel or in comments that are closed, only members hear.
    const isHeard = ['user', 'group', 'bot'].includes(chatType);
    if (!isHeard) doubtAll(key, getState().messages.byChat.get(key)?.ids ?? []);
    return keepTrying(async () => {
      const isCaughtUp = await dispatch(catchUpChat(chatId, chatType));
      if (isCaughtUp) onCaughtUp?.();
      return isCaughtUp;
    });
  };
