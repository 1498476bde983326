/*
 * Asks the server for changes to groups and brings the store in line with the answers. Simple
 * changes hand `change` the request, its fields and what to dispatch afterwards: a patch of the
 * room, or a reload of the timeline when a group goes away. Creating a group or an invite goes
 * through `make`, which also gets a key for the attempt and a way to look for the result if the
 * answer was lost. The loaders wrapped in `needed` resolve to whether the question was decided,
 * and changes of members or roles start them again where the store would fall behind.
 */
import { asNewChat, namesakes, watchForChat } from '@/chats/newChat';
import { chatsActions } from '@/chats/slice';
import { loadTimeline } from '@/chats/timeline';
import { asCount, asFilledText, asRecord } from '@/lib/readers';
import { confirmed, request, type SessionRequests } from '@/lib/request';
import { getUsers } from '@/people/requests';
import { rolesIn } from '@/people/roles';
import { type Brought, change, changeFor, confirmedChange } from '@/store/change';
import type { ChatType } from '@/store/chatKey';
import { load } from '@/store/load';
import { make } from '@/store/making';
import { needed } from '@/store/needed';
import type { AppThunk, RootState } from '@/store/types';

const { addMember, patchRoom, removeMember, setMemberCount, setRoomRoles } = chatsActions;

export const renameRoom = (roomId: number, name: string) =>
  change('renameRoom', { roomId, name }, patchRoom({ id: roomId, name }));

export const changeRoomAvatar = (roomId: number, avatar: string) =>
  change('changeRoomAvatar', { roomId, avatar }, patchRoom({ id: roomId, avatar }));

export const deleteRoomAvatar = (roomId: number) =>
  change('deleteRoomAvatar', { roomId }, patchRoom({ id: roomId, avatar: '' }));

export const leaveRoom = (roomId: number) => change('leaveRoom', { roomId }, loadTimeline());

export const deleteRoom = (roomId: number) => change('deleteRoom', { roomId }, loadTimeline());

export const removeUserFromRoom = (roomId: number, userId: number) =>
  change('deleteUserFromRoom', { roomId, userId }, removeMember({ roomId, userId }));

export const revokeRoomInvite = (roomId: number) => confirmedChange('revokeRoomInvite', { roomId });

/** `seen`: the chats that the user saw before. */
export const createRoom = (
  name: string,
  users: number[],
  avatar = '',
  seen?: RootState['chats'],
) => {
  const fields = { name, users, avatar };
  // The key tells a repeated try from a new wish. With the same fields and the same namesakes
  // seen, a second call looks for the group of the first instead of making another; once the user
  // has seen that group, the namesakes differ and a second one is made.
  return make(
    ['createRoom', fields, seen && namesakes(seen, 'rooms', name)],
    sendRoom(fields),
    watchForChat(
      ({ auth, chats }, before) =>
        Object.values(chats.rooms).find(
          (room) =>
            room?.author === auth.userId &&
            !before.chats.rooms[room.id] &&
            room.name === name &&
            // The server may keep the address in another form.
            (!room.avatar || !!avatar),
        ),
      loadTimeline,
    ),
  );
};

/** Unlike other answers that bring something, this one needs no `status`. Without the group, it has to be looked for. */
const sendRoom =
  (fields: SessionRequests['createRoom']): AppThunk<Promise<Brought<{ id: number }>>> =>
  async (...store) => {
    const outcome = await change('createRoom', fields, loadTimeline())(...store);
    // A success counts only if the answer describes the new group, since callers need its id.
    const room = outcome.ok && asNewChat('room')(outcome.fields);
    // An ok answer without a readable group becomes ok: false with unheard: true, so the group is
    // searched for as after a lost answer. A plain refusal has both flags false and stays a
    // refusal.
    return room
      ? { ...outcome, ...room, ok: true }
      : { ...outcome, ok: false, unheard: outcome.unheard || outcome.ok };
  };

/** Adds one after the other and passes over those refused. Tells whether all were added. */
export const addUsersToRoom =
  (roomId: number, userIds: readonly number[]): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const added: number[] = [];
    for (const userId of userIds) {
      // There are three outcomes: added, refused, or neither, when the answer was lost. The last
      // ends the loop, because it isn't known whether that user got in. With 3 refused, 4 added
      // and 5 lost, 6 is never asked for, `added` is [4] and the result is false.
      const { ok, refused } = await request('addUserToRoom', { roomId, userId });
      if (ok) {
        added.push(userId);
        dispatch(addMember({ roomId, userId }));
      } else if (!refused) break;
    }
    // One count for the whole batch, and only if somebody was added. The caller doesn't wait for
    // it.
    if (added.length) void dispatch(loadChatMemberCount(roomId, 'group'));
    await dispatch(getUsers(added));
    // An empty list of users gives true, as nobody was left out.
    return added.length === userIds.length;
  };

export const loadChatMemberCount = needed(
  (chatId: number, chatType: ChatType) => async (dispatch) => {
    const reply = await dispatch(
      load(request('getChatMemberCount', { chatId, chatType }), ({ raw }) => {
        // A reply that isn't a readable count yields no action, so the number in the store stays
        // as it was.
        const count = asCount(raw);
        return count === undefined ? [] : [setMemberCount({ roomId: chatId, count })];
      }),
    );
    // Without a reply the count remains undecided, which is reported as false.
    return !!reply?.decided;
  },
);

export const loadRoomRoles = needed((roomId: number) => async (dispatch) => {
  // One request serves two readers: `listed` feeds the store, while the answer itself tells at the
  // end whether the matter is decided. The null in `listed` couldn't tell that, since it stands
  // for a refusal as well as for a lost answer.
  const answer = request('getRoomRoles', { roomId }, confirmed);
  const listed = answer.then(({ ok, fields }) => (ok ? rolesIn(fields) : null));
  const loaded = await dispatch(
    load(listed, (roles) => (roles ? [setRoomRoles({ roomId, roles })] : [])),
  );
  void dispatch(getUsers((loaded ?? []).map(({ userId }) => userId)));
  return (await answer).decided;
});

/** Null takes the role away. */
export const setRoomRole = (roomId: number, userId: number, role: 'admin' | null) =>
  confirmedChange('setRoomRole', { roomId, userId, role }, loadRoomRoles(roomId));

const asCode = asRecord({ code: asFilledText });

/** Resolves to the code; null when the group has none, undefined when that couldn't be learnt. */
export const getRoomInvite =
  (roomId: number): AppThunk<Promise<string | null | undefined>> =>
  async () => {
    const { ok, fields } = await request('getRoomInvite', { roomId }, confirmed);
    return ok ? (asCode(fields)?.code ?? null) : undefined;
  };

/** Resolves to the code, if there is one. The earlier one, of which the user knows, stops working. */
export const createRoomInvite =
  (roomId: number, known: string | null = null): AppThunk<Promise<string | undefined>> =>
  async (dispatch) => {
    const made = await dispatch(
      make(
        ['createRoomInvite', roomId, known],
        changeFor('createRoomInvite', { roomId }, asCode),
        () => async () => {
          const code = await dispatch(getRoomInvite(roomId));
          // Tells `make` what the search found. With 'A' known, a code 'B' is the new one; 'A'
          // again gives null, for nothing new was made; no code gives null too. Undefined passes
          // through when the code couldn't be learnt.
          return code && code !== known ? { code } : code && null;
        },
      ),
    );
    return made?.ok ? made.code : undefined;
  };

export type RoomJoinResult =
  | { ok: true; roomId: number; alreadyMember: boolean }
  | { ok: false; reason: 'invalid' | 'disabled' | 'error' };

const joinRefusal = (code: string): RoomJoinResult => {
  if (code === 'INVALID_INVITE') return { ok: false, reason: 'invalid' };
  return { ok: false, reason: code === 'DISABLED' ? 'disabled' : 'error' };
};

export const joinRoomByInvite =
  (code: string): AppThunk<Promise<RoomJoinResult>> =>
  async (dispatch) => {
    const reply = await request('joinRoomByInvite', { code }, confirmed);
    const { roomId, alreadyMember } = reply.fields;
    // A success without a numeric `roomId` leads nowhere, so it is treated like a refusal.
    if (!reply.ok || typeof roomId !== 'number') return joinRefusal(reply.code);
    // Awaited so that the timeline has been asked for anew before the caller gets the id to open.
    await dispatch(loadTimeline());
    return { ok: true, roomId, alreadyMember: !!alreadyMember };
  };
