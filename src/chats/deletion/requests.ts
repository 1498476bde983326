import { asFlag, asRecord, orNull } from '@/lib/readers';
import { request } from '@/lib/request';
import { changeFor } from '@/store/change';
import { needed } from '@/store/needed';

import { applyMissedDeletion, forgetDeletedChat } from './forgetDeletedChat';
import { heldDeletableRefs, parseDeletedChats, parseFloor, type DeletableChatType } from './rules';

/** `forBothApplied` tells whether the peer's copy went too, null when the server didn't say. */
const asDeletion = asRecord({ mid: parseFloor, forBothApplied: orNull(asFlag) });

export const deleteChat = (chatId: number, chatType: DeletableChatType, forBoth: boolean) =>
  changeFor(
    'deleteChat',
    { chatId, chatType, ...(forBoth && chatType === 'user' && { forBoth }) },
    asDeletion,
    ({ mid }) => forgetDeletedChat(chatId, chatType, mid, 'here'),
  );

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
