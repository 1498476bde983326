import type { AppThunk } from '@/store/types';

import { chatCursor } from './cursors';
import { syncChats } from './syncChats';

/** The others catch up when they are opened. */
const RECONNECT_SWEEP_MAX_CHATS = 5;

interface SyncSweepResult {
  swept: number;
  skipped: number;
  /** Nothing is missing in the swept chats any more. */
  isComplete: boolean;
}

/** Brings the loaded chats with the newest messages up to date. */
export const syncOnReconnect =
  (): AppThunk<Promise<SyncSweepResult>> => async (dispatch, getState) => {
    const chats = getState()
      .messages.byChat.entries()
      .filter(([, { loaded }]) => loaded)
      .map(([key, chat]) => ({ key, cursor: chatCursor(chat) }))
      .filter(({ cursor }) => cursor > 0)
      .sort((a, b) => b.cursor - a.cursor);
    const swept = chats.splice(0, RECONNECT_SWEEP_MAX_CHATS);
    const isComplete = !!(await dispatch(syncChats(swept.map(({ key }) => key))));
    return { swept: swept.length, skipped: chats.length, isComplete };
  };
