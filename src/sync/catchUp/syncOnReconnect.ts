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

/** Brings the loaded chats with the newest messages up to date. */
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

    const cursors = swept.map(({ key, chat }) => ({
      ...parseChatKey(key),
      sinceOrder: syncStart(key, chat),
    }));
    const applied: (Promise<void> | undefined)[] = [];
    for (const diff of (await dispatch(requestDiffs(cursors))) ?? []) {
      // None waits for what another still has to ask: later events would have overtaken it.
      applied.push(dispatch(applyDiff(diff)));
      await yieldToUi();
    }
    await Promise.all(applied);
    return result;
  };
