// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { loadTimeline } from '@/chats/timeline';
import { Messenger } from '@/lib/messenger';
import { endSession } from '@/store/sameSession';

import {
  addUsersToRoom,
  changeRoomAvatar,
  createRoom,
  createRoomInvite,
  deleteRoom,
  deleteRoomAvatar,
  getRoomInvite,
  joinRoomByInvite,
  leaveRoom,
  loadChatMemberCount,
  loadRoomRoles,
  removeUserFromRoom,
  renameRoom,
  revokeRoomInvite,
  setRoomRole,
} from './requests';
import { signedIn } from '../../../test/signedIn';

/**
 * All tests here share one signed-in client, so rooms, members and sent requests carry over from
 * test to test. Tests that need answers belong before the one that calls Messenger.disconnect().
 */
let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(1);
});
afterAll(() => client.close());

const FAMILY = 101;
const chats = () => client.state().chats;
const MADE = { ok: true };
const FAILED = { ok: false };
/**
 * Throws when no group was made, so that the tests can rely on the id. createRoom dispatches no
 * members itself, therefore they are put in the store here: users [3] become [1, 3], with the
 * signed-in user first.
 */
const createGroup = async (name: string, users: number[]) => {
  const made = await client.dispatch(createRoom(name, users));
  if (!made.ok) throw new Error('No group');
  client.dispatch(chatsActions.appendMembers({ roomId: made.id, userIds: [1, ...users] }));
  return made.id;
};

test('a group from its creation to its end', async () => {
  const { dispatch, state } = client;
  const roomId = await createGroup('Дача', [3]);
  expect(chats().rooms[roomId]?.name).toBe('Дача');

  expect(await dispatch(addUsersToRoom(roomId, [4, 5]))).toBe(true);
  expect(chats().members[roomId]).toEqual([1, 3, 4, 5]);
  // addUsersToRoom awaits getUsers before it resolves, so the names of the people added are in the
  // store by now.
  expect(state().users.entities.get(5)?.name).toBeTruthy();
  expect(await dispatch(removeUserFromRoom(roomId, 5))).toMatchObject(MADE);
  // addUsersToRoom has started a count too, but without awaiting it. Only this awaited load gives
  // a settled number: 1, 3 and 4 are left once 5 is out, which makes 3.
  await dispatch(loadChatMemberCount(roomId, 'group'));
  expect(chats().memberCounts[roomId]).toBe(3);

  expect(await dispatch(renameRoom(roomId, 'Дом'))).toMatchObject(MADE);
  expect(await dispatch(changeRoomAvatar(roomId, 'house.jpg'))).toMatchObject(MADE);
  expect(chats().rooms[roomId]).toMatchObject({ name: 'Дом', avatar: 'house.jpg' });
  expect(await dispatch(deleteRoomAvatar(roomId))).toMatchObject(MADE);
  expect(chats().rooms[roomId]?.avatar).toBe('');

  expect(await dispatch(setRoomRole(roomId, 3, 'admin'))).toMatchObject(MADE);
  expect(chats().roomRoles[roomId]).toEqual([{ userId: 3, role: 'admin' }]);
  expect(await dispatch(setRoomRole(roomId, 1, null))).toMatchObject({
    code: 'CANNOT_MODIFY_OWNER',
  });

  // Null, not undefined: the server did answer, and the group has no code yet.
  expect(await dispatch(getRoomInvite(roomId))).toBeNull();
  const code = (await dispatch(createRoomInvite(roomId))) ?? '';
  expect(await dispatch(getRoomInvite(roomId))).toBe(code);
  // User 1 made the group, so the code leads back to it with alreadyMember set instead of failing.
  expect(await dispatch(joinRoomByInvite(code))).toEqual({ ok: true, roomId, alreadyMember: true });
  expect(await dispatch(revokeRoomInvite(roomId))).toMatchObject(MADE);
  expect(await dispatch(joinRoomByInvite(code))).toEqual({ ok: false, reason: 'invalid' });
  expect(await dispatch(deleteRoom(roomId))).toMatchObject(MADE);
});

test('a new group whose answer got lost is found, so that nobody makes a second one', async () => {
  // The groups that exist already have to be in the store first, since the search after a lost
  // answer takes a room for new when the earlier state lacks it.
  await client.dispatch(loadTimeline());
  const create = () => client.dispatch(createRoom('Потеряшки', []));
  // The group gets made but its answer doesn't arrive, so the id in `made` comes from the search
  // by author and name.
  client.loseAnswer('createRoom');
  const made = await create();
  expect(made.ok && chats().rooms[made.id]?.name).toBe('Потеряшки');
  // The first group is in the store by now and has the same name. It must not pass for the result
  // of this refused second try.
  client.server.faults.refuseNext('createRoom', ['INTERNAL']);
  expect(await create()).toMatchObject(FAILED);
});

test('another try finds the group that was made; whoever sees it and makes a namesake gets both', async () => {
  const { dispatch, loseAnswer, sent, server } = client;
  // `before` is the state without any twin. Earlier tests have sent createRoom through the same
  // client, so only the difference to `alreadySent` counts.
  const [before, alreadySent] = [chats(), sent('createRoom').length];
  const create = (seen: typeof before) => dispatch(createRoom('Двойняшки', [], '', seen));
  loseAnswer('createRoom');
  // The timeline is refused as well, so the search finds nothing and the first try ends as
  // `unheard`: the group exists, but the client can't tell.
  server.faults.refuseNext('getGroupsAndContacts', ['INTERNAL']);
  expect(await create(before)).toMatchObject({ ok: false, unheard: true });
  await dispatch(loadTimeline());
  // This caller has seen the first twin, so its namesakes differ from those of the first try and a
  // new request goes out. The next call passes the old `before`, repeats the first try and finds
  // the group made then.
  expect(await create(chats())).toMatchObject(MADE);
  expect(await create(before)).toMatchObject(MADE);
  // Two requests for three calls: the lost one and the one from the caller who knew of the
  // namesake.
  expect(sent('createRoom')).toHaveLength(alreadySent + 2);
});

test('a refused change is none, and its caller hears of it', async () => {
  const { dispatch, server } = client;
  const roomId = await createGroup('Клуб', [3]);
  const before = chats();
  // The keys are request names, because refuseNext goes by them; they may differ from the
  // function's name, as deleteUserFromRoom does from removeUserFromRoom. The values are only
  // dispatched in the loop, after their refusal has been set up.
  for (const [type, ask] of Object.entries({
    renameRoom: renameRoom(roomId, 'Х'),
    changeRoomAvatar: changeRoomAvatar(roomId, 'x.jpg'),
    deleteRoomAvatar: deleteRoomAvatar(roomId),
    deleteUserFromRoom: removeUserFromRoom(roomId, 3),
    leaveRoom: leaveRoom(roomId),
    deleteRoom: deleteRoom(roomId),
    revokeRoomInvite: revokeRoomInvite(roomId),
  })) {
    server.faults.refuseNext(type, ['FORBIDDEN']);
    // The type is compared along with the result so that a failure shows which request it was.
    expect([type, await dispatch(ask)]).toMatchObject([type, FAILED]);
  }
  server.faults.refuseNext('addUserToRoom', ['FORBIDDEN']);
  expect(await dispatch(addUsersToRoom(roomId, [4]))).toBe(false);
  // The refusal carries roles on purpose: loadRoomRoles may not store them unless the answer is
  // ok, which the comparison with `before` at the end checks.
  server.faults.refuseNext('getRoomRoles', ['FORBIDDEN'], {
    roles: [{ userId: 3, role: 'admin' }],
  });
  await dispatch(loadRoomRoles(roomId));
  server.faults.refuseNext('getRoomInvite', ['FORBIDDEN']);
  expect(await dispatch(getRoomInvite(roomId))).toBeUndefined();
  server.faults.refuseNext('createRoom', ['FORBIDDEN']);
  expect(await dispatch(createRoom('Х', []))).toMatchObject(FAILED);
  expect(chats()).toEqual(before);
});

test('those refused are passed over; after a lost answer nobody else is added', async () => {
  const { dispatch, sent } = client;
  const roomId = await createGroup('Хор', []);
  const before = sent('getUsers').length;
  // Only the next three calls are replaced: 3 is refused, 4 is added and the answer for 5 is lost.
  // Later calls, such as that of getUsers, go through the real emit again.
  vi.spyOn(Messenger, 'emit')
    .mockResolvedValueOnce({ status: false })
    .mockResolvedValueOnce({ status: true })
    .mockRejectedValueOnce(new Error('timeout'));
  expect(await dispatch(addUsersToRoom(roomId, [3, 4, 5, 6]))).toBe(false);
  expect(chats().members[roomId]).toEqual([1, 4]);
  // Just the one who was added is fetched, not those refused or in doubt.
  expect(sent('getUsers').slice(before)).toEqual([{ userIds: [4] }]);
  // The three replaced calls are used up by 3, 4 and 5, so a request for 6 would have gone through
  // the real emit and be listed here.
  expect(sent('addUserToRoom')).not.toContainEqual({ roomId, userId: 6 });
});

test('whoever was added before a logout is none of the next user’s business', async () => {
  const { dispatch, sent } = client;
  const roomId = await createGroup('Хор', []);
  const before = sent('getUsers');
  vi.spyOn(Messenger, 'emit')
    .mockResolvedValueOnce({ status: true })
    .mockImplementationOnce(async () => {
      // The session ends while the answer for 4 is under way. That answer says yes, but it belongs
      // to a session that is over, so 4 must not become a member in the store; 3 was added before
      // and stays.
      endSession();
      return { status: true };
    });
  await dispatch(addUsersToRoom(roomId, [3, 4]));
  expect(chats().members[roomId]).toEqual([1, 3]);
  // `added` still holds 3 when addUsersToRoom comes to getUsers, yet nothing may be sent for it in
  // the next session.
  expect(sent('getUsers')).toEqual(before);
});

// Pairs of a reply and what the caller gets. Codes without a reason of their own become 'error',
// and so does a success without a numeric `roomId`. A missing `alreadyMember` turns into false.
test.each([
  [
    { status: false, errors: ['DISABLED'] },
    { ok: false, reason: 'disabled' },
  ],
  [
    { status: false, errors: ['RATE_LIMITED'] },
    { ok: false, reason: 'error' },
  ],
  [{ status: true }, { ok: false, reason: 'error' }],
  [
    { status: true, roomId: 101 },
    { ok: true, roomId: 101, alreadyMember: false },
  ],
])('joining answered with %j', async (reply, result) => {
  client.server.faults.answerNext('joinRoomByInvite', reply);
  expect(await client.dispatch(joinRoomByInvite('code'))).toEqual(result);
});

test('without a connection nothing changes', async () => {
  const { dispatch } = client;
  const before = chats();
  Messenger.disconnect();
  expect(await dispatch(renameRoom(FAMILY, 'Х'))).toMatchObject(FAILED);
  expect(await dispatch(setRoomRole(FAMILY, 3, 'admin'))).toMatchObject({ code: 'NETWORK' });
  expect(await dispatch(joinRoomByInvite('code'))).toEqual({ ok: false, reason: 'error' });
  expect(await dispatch(createRoom('Х', []))).toMatchObject(FAILED);
  // The very same object, not just an equal one: no reducer has replaced any part of the chats.
  expect(chats()).toBe(before);
});
