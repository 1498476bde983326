/*
 * Brings what the server tells about groups into the store. Pages of members go through
 * `membersListed`, which stores the people first and then appends their ids at the offset that
 * `takePage` gives. Changes of a name or avatar become patches of the room, after the readers have
 * checked the fields.
 */
import { chatsActions } from '@/chats/slice';
import {
  isRecord,
  asCount,
  asFlag,
  asId,
  asIdText,
  asListOf,
  asRecord,
  asText,
  orNull,
} from '@/lib/readers';
import { usersActions } from '@/people/slice';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';

import { takePage } from './memberPages';

const { appendMembers, patchRoom } = chatsActions;

/** The server has several forms for a list of people. */
const asUserArray = (body: unknown): unknown[] => {
  const { users, data } = isRecord(body) ? body : {};
  // The first array wins: the body itself, then `users`, then `data`. With none of them the list
  // is empty, so callers needn't check.
  return [body, users, data].find(Array.isArray) ?? [];
};

const memberIdsOf = (users: unknown[]) =>
  asListOf(asIdText)(users.map((user) => isRecord(user) && user.id)) ?? [];

const page = {
  roomId: asId,
  total: orNull(asCount),
  hasMore: orNull(asFlag),
  data: asUserArray,
};

const membersListed = on(page, ({ roomId, total, hasMore, data: users }, { dispatch }) => {
  if (users.length) dispatch(usersActions.upsertMany(users));
  const userIds = memberIdsOf(users);
  const offset = takePage(roomId, userIds);
  // Null means that the ids have no place in the list. The people were stored above all the same.
  if (offset === null) return;
  dispatch(
    appendMembers({
      roomId,
      userIds,
      offset,
      total: total ?? undefined,
      hasMore: hasMore ?? undefined,
    }),
  );
});

export const groupEvents: EventHandlers = {
  // Only the people are in `data`; the page's other fields lie beside it.
  groupUsers: (event, store) => membersListed({ type: event.type, data: event }, store),
  renameRoomHappened: onlyWith(
    { room: asRecord({ id: asId, name: asText }) },
    ({ room }, { dispatch }) => dispatch(patchRoom(room)),
  ),
  changeRoomAvatarHappened: onlyWith(
    { room: asRecord({ id: asId, avatar: asText }) },
    ({ room }, { dispatch }) => dispatch(patchRoom(room)),
  ),
  deleteRoomAvatarHappened: onlyWith({ room: asRecord({ id: asId }) }, ({ room }, { dispatch }) =>
    dispatch(patchRoom({ ...room, avatar: '' })),
  ),
};
