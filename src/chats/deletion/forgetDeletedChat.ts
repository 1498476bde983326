/*
 * Removes a deleted chat from the stores of this device. applyFloor drops what lies up to the
 * floor and reports whether anything is left; only a chat with nothing left goes on to removeChat.
 * forgetDeletedChat clears mute, pin and draft even if the chat stays, while applyMissedDeletion
 * first checks that the deletion concerns something held here and keeps the settings of a chat
 * that stays.
 */
import { removeUploadsOf } from '@/media/uploads/removeUpload';
import { draftForgotten } from '@/messages/drafts/requests';
import { clearOutbox } from '@/messages/outbox/outbox';
import { messagesActions } from '@/messages/slice';
import { chatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { takeOff } from '../hasGone';
import { chatMemberActions } from '../member/slice';
import { chatsActions } from '../slice';
import type { DeletedChatRef } from './rules';
import { unreadActions } from '../unread/slice';

type Origin = 'here' | 'elsewhere';

/** Drops what is gone and tells whether anything of the chat remains. Failed messages don't count. */
const applyFloor =
  (id: number, type: ChatType, floor: number | null): AppThunk<boolean> =>
  (dispatch, getState) => {
    const key = chatKey(id, type);
    dispatch(messagesActions.chatFloored({ chatKey: key, floor }));
    dispatch(unreadActions.chatFloored({ chatKey: key, floor }));
    dispatch(chatsActions.dialogFloored({ id, type, floor }));
    // Read after the three dispatches, because the answer depends on what they left. A pending
    // message counts as left, a failed one doesn't.
    const { messages, chats } = getState();
    const left = messages.byChat.get(key)?.entities.values() ?? [];
    return chats.previews.has(key) || left.some(({ failed }) => !failed);
  };

const forgetSettings =
  (id: number, type: ChatType): AppThunk =>
  (dispatch) => {
    const key = chatKey(id, type);
    dispatch(chatMemberActions.setMuted({ chatKey: key, muted: false }));
    dispatch(chatMemberActions.setPinned({ chatKey: key, pinned: false }));
    dispatch(draftForgotten(key));
  };

const removeChat =
  (id: number, type: ChatType, origin: Origin): AppThunk =>
  (dispatch) => {
    const key = chatKey(id, type);
    // What still waits to be sent would bring the chat back.
    clearOutbox(key);
    // Null means all messages, so the failed ones that applyFloor disregarded go as well.
    dispatch(messagesActions.chatFloored({ chatKey: key, floor: null }));
    dispatch(removeUploadsOf(key));
    dispatch(unreadActions.clearBoundary(key));
    for (const action of takeOff(key)) dispatch(action);
    dispatch(chatsActions.removeDialog({ id, type, origin }));
  };

/** The user or the peer deleted the chat. What was written after the floor keeps it in the list. */
export const forgetDeletedChat =
  (id: number, type: ChatType, floor: number | null, origin: Origin): AppThunk =>
  (dispatch) => {
    // With a floor of 120 and a message 121, this is true: the chat stays listed and loses only
    // its settings and older messages.
    const remains = dispatch(applyFloor(id, type, floor));
    dispatch(forgetSettings(id, type));
    if (!remains) dispatch(removeChat(id, type, origin));
  };

/** The same for a deletion that this device only learns of afterwards. */
export const applyMissedDeletion =
  ({ id, type, floor, hidden }: DeletedChatRef): AppThunk =>
  (dispatch, getState) => {
    const { messages, chats } = getState();
    const key = chatKey(id, type);
    // Zero stands for a missing preview below, and negative ids belong to messages the server
    // hasn't numbered; both would otherwise lie under every floor.
    const isGone = (messageId: number) => messageId > 0 && messageId <= floor;
    const previewId = chats.previews.get(key)?.id ?? 0;
    const heldIds = messages.byChat.get(key)?.ids ?? [];
    const isHiddenHere = hidden && chats.items.get(key);
    // A deletion that was applied before ends here without touching the state. A hidden chat that
    // is still listed goes on even with no messages, since it has to leave the list.
    if (!isHiddenHere && ![previewId, ...heldIds].some(isGone)) return;
    const remains = dispatch(applyFloor(id, type, floor));
    if (remains || !hidden) return;
    dispatch(forgetSettings(id, type));
    dispatch(removeChat(id, type, 'elsewhere'));
  };
