/*
 * Connects server events about people with the store. Online changes go into a buffer, blocking
 * reloads a member status, and a profile change refreshes the user and, if it is the signed-in
 * one, what depends on their own profile.
 */
import { loadChatMemberStatus } from '@/chats/member/requests';
import { asId, asNumber, asRecord, asTime, orNull } from '@/lib/readers';
import { recheckFreshProfile } from '@/session/onboarding';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';

import { bufferOnline } from './batching';
import { loadMyUsername } from './handles/requests';
import { ownProfileChanges } from './profile/requests';
import { getUsers } from './requests';

/**
 * Serves blocking and unblocking alike, since the current status is requested anew and not worked
 * out from the event.
 */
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
      // Somebody who isn't in the store isn't fetched; the value is then undefined, and the
      // recheck below doesn't wait for a request.
      const isNamed = users.entities.has(id) ? dispatch(getUsers([id])) : undefined;
      if (auth.userId !== id) return;
      // It may have been on another device of theirs.
      ownProfileChanges.tell();
      void dispatch(loadMyUsername());
      // First the new name: until it is known, the old one mustn't show.
      void Promise.resolve(isNamed).then(() => dispatch(recheckFreshProfile()));
    },
  ),
};
