import { confirmed, request } from '@/lib/request';
import { warnBg } from '@/lib/warnBg';
import { chatKey } from '@/store/chatKey';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { applyMissedDeletion, forgetDeletedChat } from './forgetDeletedChat';
import { heldDeletableRefs, parseDeletedChats, parseFloor, type DeletableChatType } from './rules';

type DeleteChatResult =
  /** `forBothApplied` tells whether the peer's copy went too, null when the server didn't say. */
  { ok: true; forBothApplied: boolean | null } | { ok: false; error: string };

export const deleteChat =
  (
    chatId: number,
    chatType: DeletableChatType,
    forBoth: boolean,
  ): AppThunk<Promise<DeleteChatResult>> =>
  async (dispatch, getState) => {
    const fields = { chatId, chatType, ...(forBoth && chatType === 'user' && { forBoth }) };
    const reply = await request('deleteChat', fields, confirmed);
    if (!reply.ok) {
      if (reply.refused) {
        warnBg('deleteChat', `${chatKey(chatId, chatType)} refused: ${reply.code}`);
      }
      return { ok: false, error: reply.code };
    }
    const { mid, forBothApplied } = reply.fields;
    dispatch(forgetDeletedChat(chatId, chatType, parseFloor(mid), 'here'));
    return {
      ok: true,
      forBothApplied: typeof forBothApplied === 'boolean' ? forBothApplied : null,
    };
  };

/** Learns of deletions made elsewhere while this device was away. */
export const reconcileDeletedChats = needed(() => async (dispatch, getState) => {
  const { chats, messages } = getState();
  for (const portion of heldDeletableRefs(chats.items.toArray(), messages.byChat.keys())) {
    const reply = await request('getDeletedChats', { chats: portion });
    const deleted = reply.ok ? parseDeletedChats(reply.raw) : null;
    if (!deleted) return reply.decided;
    for (const ref of deleted) dispatch(applyMissedDeletion(ref));
  }
  return true;
});
