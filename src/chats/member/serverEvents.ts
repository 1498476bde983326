/*
 * Turns the server's events about membership and chat settings into changes of the store. A
 * membership event first updates the group's members, whoever it is about, and goes on to the
 * chat's own status only when it concerns the signed-in user. Where an event doesn't tell enough,
 * the handlers follow it with a request, which they don't wait for.
 */
import { reloadChannel } from '@/channels/requests';
import { asFlag, asId, asOpenRecord } from '@/lib/readers';
import { messagesActions } from '@/messages/slice';
import { bufferUserHydration } from '@/people/batching';
import { loadChatMemberCount, loadRoomRoles } from '@/people/groups/requests';
import { chatFields, chatKey } from '@/store/chatKey';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';
import type { AppThunk } from '@/store/types';

import { takeOff } from '../hasGone';
import { chatsActions } from '../slice';
import { loadTimeline } from '../timeline';
import { asMemberStatus } from './readers';
import { loadMutedChats, loadPinnedChats } from './requests';
import { chatMemberActions } from './slice';

const { addMember, removeMember } = chatsActions;

/** Somebody has come, or is in the group and has other rights now. */
const joined =
  (roomId: number, userId: number): AppThunk =>
  (dispatch, getState) => {
    const { items, rooms, roomRoles } = getState().chats;
    // Without the group in the list and its room there is nothing to add a member to, so the whole
    // timeline is fetched instead.
    if (!items.get(chatKey(roomId, 'group')) || !rooms[roomId]) {
      void dispatch(loadTimeline());
      return;
    }
    // Roles are refreshed only where they have been loaded before.
    if (roomRoles[roomId]) void dispatch(loadRoomRoles(roomId));
    dispatch(addMember({ roomId, userId }));
    void dispatch(loadChatMemberCount(roomId, 'group'));
  };

const left =
  (roomId: number, userId: number): AppThunk =>
  (dispatch, getState) => {
    // When it is the user who left, the group itself goes from the list, and its member count no
    // longer matters.
    if (userId === getState().auth.userId) {
      for (const action of takeOff(chatKey(roomId, 'group'))) dispatch(action);
      return;
    }
    dispatch(removeMember({ roomId, userId }));
    void dispatch(loadChatMemberCount(roomId, 'group'));
  };

export const memberEvents: EventHandlers = {
  chatMemberStatus: on(
    { ...chatFields, userId: asId, status: asMemberStatus },
    ({ chatId, chatType, userId, status }, store) => {
      const { dispatch, getState } = store;
      // Undefined means that the event doesn't speak of membership, which is neither coming nor
      // leaving.
      if (chatType === 'group' && status.isMember !== undefined) {
        // Runs before the members are read below, so somebody just added is found there and
        // somebody who left isn't.
        dispatch(status.isMember ? joined(chatId, userId) : left(chatId, userId));
        // Where the members are listed, they need their names.
        if (getState().chats.members[chatId]?.includes(userId)) {
          void bufferUserHydration(store, userId);
        }
      }
      if (chatType === 'channel') dispatch(reloadChannel(chatId));
      // What follows is kept per chat for the signed-in user; another person's status would
      // overwrite theirs.
      if (userId !== getState().auth.userId) return;
      const key = chatKey(chatId, chatType);
      // Has to be read before the new status replaces it. Only a known false counts: a first
      // status is no return and resets nothing.
      const wasOut = getState().chatMember.byChat[key]?.isMember === false;
      dispatch(chatMemberActions.setStatus({ chatKey: key, status }));
      // Nobody told of what was written meanwhile.
      if (wasOut && status.isMember) dispatch(messagesActions.resetChat({ chatKey: key }));
    },
  ),
  updateChatMemberSettingsHappened: onlyWith(
    { ...chatFields, settings: asOpenRecord({ disableNotifications: asFlag, pinned: asFlag }) },
    ({ chatId, chatType, settings: { disableNotifications: muted, pinned } }, { dispatch }) => {
      const key = chatKey(chatId, chatType);
      // Either may be older than what was changed here, of which the server tells the other devices alone.
      if (muted !== undefined) {
        // Shows the event's value at once, while the reload that follows has the last word.
        dispatch(chatMemberActions.setMuted({ chatKey: key, muted }));
        void dispatch(loadMutedChats());
      }
      // An event may carry one setting or both, so each is handled by itself.
      if (pinned !== undefined) {
        dispatch(chatMemberActions.setPinned({ chatKey: key, pinned }));
        void dispatch(loadPinnedChats());
      }
    },
  ),
};
