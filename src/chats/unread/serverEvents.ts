/*
 * Turns the server's unread events into store updates. A full snapshot goes through
 * `applySnapshot`, which may also ask the server again. Single updates are dispatched one by one
 * in the order of the list, each looking up afresh whether its chat is muted or open.
 */
import { asFlag, asId, asListOf, asRecord, orNull } from '@/lib/readers';
import { noteUnreadSnapshot } from '@/notifications/cleanup';
import { chatFields, chatKey } from '@/store/chatKey';
import { type EventHandlers, on, onBody } from '@/store/onEvent';
import type { AppThunk } from '@/store/types';

import { applySnapshot } from './requests';
import { unreadActions } from './slice';
import { asUnreadSnapshot } from './snapshot';

const asUpdate = asRecord({ ...chatFields, id: asId, unread: asFlag, hasRef: orNull(asFlag) });

type UnreadUpdate = NonNullable<ReturnType<typeof asUpdate>>;

const update =
  ({ chatId, chatType, id, unread, hasRef }: UnreadUpdate): AppThunk =>
  (dispatch, getState) => {
    const key = chatKey(chatId, chatType);
    const { chatMember, chats } = getState();
    const muted = !!chatMember.muted[key];
    if (unread) {
      const isOpen = chats.focused?.key === key;
      const message = { chatKey: key, messageId: id, hasRef: !!hasRef, muted, isOpen };
      dispatch(unreadActions.addMessage(message));
      return;
    }
    // A channel is held as a mere count, so a withdrawn post has to be subtracted from it. Other
    // chats hold ids, which `removeMessages` finds without the chat's key.
    if (chatType === 'channel')
      dispatch(unreadActions.dropChannelPost({ chatKey: key, postId: id }));
    dispatch(unreadActions.removeMessages([id]));
  };

export const unreadEvents: EventHandlers = {
  unread: onBody(asUnreadSnapshot, (snapshot, store) => {
    store.dispatch(applySnapshot(snapshot));
    noteUnreadSnapshot(store);
  }),
  unreadUpdate: on({ messages: asListOf(asUpdate) }, ({ messages }, { dispatch }) => {
    for (const message of messages) dispatch(update(message));
  }),
};
