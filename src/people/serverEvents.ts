import { loadChatMemberStatus } from '@/chats/member/requests';
import { asId, asNumber, asRecord, asTime, orNull } from '@/lib/readers';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';

import { bufferOnline } from './batching';
import { loadMyUsername } from './handles/requests';
import { getUsers } from './requests';

const blockingChanged = onlyWith({ userId: asId }, ({ userId }, { dispatch }) => {
  void dispatch(loadChatMemberStatus(userId, 'user'));
});

export const peopleEvents: EventHandlers = {
  online: on(
    { userId: asId, status: orNull(asNumber), lastSeen: orNull(asTime) },
    ({ userId, status, lastSeen }, store) =>
      bufferOnline(store, { userId, online: status === 1, lastSeen }),
  ),
  blockUserHappened: blockingChanged,
  unBlockUserHappened: blockingChanged,
  changeUserProfileHappened: onlyWith(
    { user: asRecord({ id: asId }) },
    ({ user: { id } }, { dispatch, getState }) => {
      const { users, auth } = getState();
      if (users.entities.has(id)) void dispatch(getUsers([id]));
      // On another device of theirs the user may have chosen another username.
      if (auth.userId === id) void dispatch(loadMyUsername());
    },
  ),
};
