import { loadChatMemberStatus } from '@/chats/member/requests';
import { asId, asNumber, asRecord, asTime, orNull } from '@/lib/readers';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';

import { bufferOnline } from './batching';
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
      if (getState().users.entities.has(id)) void dispatch(getUsers([id]));
    },
  ),
};
