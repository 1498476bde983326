/*
 * Asks for what follows a loaded chat's cursor and applies the one diff that comes back. Nothing
 * is requested for a chat that isn't loaded or whose start is 0, and an empty answer changes
 * nothing.
 */
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { applyDiff } from './applyDiff';
import { syncStart } from './cursors';
import { requestDiffs } from './requestDiffs';

/** Loads what one loaded chat has missed. */
export const syncChat =
  (chatId: number, chatType: ChatType): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const chat = getState().messages.byChat.get(key);
    const sinceOrder = chat?.loaded ? syncStart(key, chat) : 0;
    if (!sinceOrder) return;
    const diffs = await dispatch(requestDiffs([{ chatType, chatId, sinceOrder }]));
    if (diffs?.length) await dispatch(applyDiff(diffs[0]));
  };
