/*
 * Brings one chat up to date from the answer to a sync request. Each page is merged into the
 * store, then the chat's cursor moves, then the list and the unread counts follow, and the next
 * page is asked for from the last position of this one. A reset that the server demands, or too
 * many pages, ends this and loads the chat's history anew.
 */
import { loadHistory } from '@/messages/requests';
import { messagesActions } from '@/messages/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { applySideEffects } from './applySideEffects';
import { forgetCursor, lastPosition, moveCursor } from './cursors';
import { requestDiffs, type SyncDiff } from './requestDiffs';

const SYNC_MAX_FOLLOW_PAGES = 5;

/** For a chat that can't be brought up to date piece by piece. */
const startAfresh =
  ({ chatId, chatType }: ChatRef): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const key = chatKey(chatId, chatType);
    forgetCursor(key);
    dispatch(messagesActions.resetChat({ chatKey: key }));
    await dispatch(loadHistory(chatId, chatType));
  };

/** Puts what a chat missed into the store, and asks for the rest page by page. */
export const applyDiff =
  (first: SyncDiff): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    const { chatId, chatType } = first;
    const key = chatKey(chatId, chatType);
    let diff: SyncDiff | undefined = first;
    // Checked again after each request, so a page that arrives in another session is not merged.
    for (let followed = 0; diff && stillSame(); followed++) {
      if (diff.resetRequired) return dispatch(startAfresh(diff));
      const { messages, hasMore }: SyncDiff = diff;
      dispatch(messagesActions.syncMerged({ chatKey: key, messages }));
      moveCursor(key, diff);
      await dispatch(applySideEffects(diff, messages));
      if (!hasMore) return;
      // `followed` starts at 0, so six pages are merged, the first and five more, before the chat
      // is given up.
      if (followed === SYNC_MAX_FOLLOW_PAGES) return dispatch(startAfresh(diff));
      const sinceOrder = lastPosition(messages);
      if (!sinceOrder) return;
      const next = await dispatch(requestDiffs([{ chatType, chatId, sinceOrder }]));
      diff = next?.[0];
    }
  };
