import { warnBg } from '@/lib/warnBg';
import { parseChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { applyDiff } from './applyDiff';
import { chatCursor, syncStart } from './cursors';
import { requestDiffs } from './requestDiffs';
import { yieldToUi } from './yieldToUi';

/** The others catch up when they are opened. */
const RECONNECT_SWEEP_MAX_CHATS = 5;

export interface SyncSweepResult {
  swept: number;
  skipped: number;
}

/** Brings the loaded chats with the newest messages up to date. Never fails. */
export const syncOnReconnect =
  (): AppThunk<Promise<SyncSweepResult>> => async (dispatch, getState) => {
    const chats = getState()
      .messages.byChat.entries()
      .filter(([, { loaded }]) => loaded)
      .map(([key, chat]) => ({ key, chat, cursor: chatCursor(chat) }))
      .filter(({ cursor }) => cursor > 0)
      .sort((a, b) => b.cursor - a.cursor);
    const swept = chats.splice(0, RECONNECT_SWEEP_MAX_CHATS);
    const result = { swept: swept.length, skipped: chats.length };
    if (!swept.length) return result;
    try {
      const cursors = swept.map(({ key, chat }) => ({
        ...parseChatKey(key),
        sinceOrder: syncStart(key, chat),
      }));
      for (const diff of await dispatch(requestDiffs(cursors))) {
        await dispatch(applyDiff(diff));
        await yieldToUi();
      }
    } catch (error) {
      warnBg('syncOnReconnect', error);
    }
    return result;
  };
