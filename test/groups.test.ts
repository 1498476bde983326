// @vitest-environment jsdom
/** Whoever looks at a group sees what the others have made of it, also when they were away meanwhile. */
import { ANNA, ILYA, startWorld, VERA } from './apps';
import { openOnlooker } from './onlooker';
import type { LocalServer } from '../server/start';

/**
 * Adds the group profile's requests and a snapshot of what it shows to an app from openOnlooker.
 */
const openProfile = async (server: LocalServer, userId: number) => {
  const app = await openOnlooker(server, userId, async () => ({
    ...(await import('@/people/groups/memberPages')),
    ...(await import('@/people/groups/requests')),
  }));
  const { api, dispatch, state } = app;
  return {
    ...app,
    /** Keeps the group's profile open, as its screen does. */
    look: (roomId: number) =>
      app.whenever(
        () => true,
        () => {
          void dispatch(api.refreshGroupUsers(roomId));
          void dispatch(api.loadRoomRoles(roomId));
        },
      ),
    shown(roomId: number) {
      const { items, rooms, members, memberCounts, roomRoles } = state().chats;
      // A room that the state does not hold gives undefined for name and avatar instead of
      // throwing, which the last step relies on.
      const { name, avatar } = rooms[roomId] ?? {};
      const isListed = !!items.get(`group:${roomId}`);
      const people = { members: members[roomId], count: memberCounts[roomId] };
      return { isListed, name, avatar, ...people, roles: roomRoles[roomId] };
    },
  };
};

test.each([
  ['watches', false],
  ['is away at each step', true],
])('all agree on a group from its first day to its last while one %s', async (_, isAway) => {
  const server = await startWorld();
  const [anna, tablet, ilya] = [
    await openProfile(server, ANNA),
    await openProfile(server, ANNA),
    await openProfile(server, ILYA),
  ];
  const { api, dispatch } = anna;
  const made = await dispatch(api.createRoom('Дача', [ILYA]));
  const roomId = made.ok ? made.id : 0;
  // Ilya did not create the group, so his app has to hear of it from the server before his profile
  // screen is opened.
  await vi.waitFor(() => expect(ilya.shown(roomId).isListed).toBe(true));
  const all = [anna, tablet, ilya];
  for (const app of all) app.look(roomId);

  let group: object = {
    isListed: true,
    name: 'Дача',
    avatar: '',
    members: [ANNA, ILYA],
    count: 2,
    roles: [],
  };
  // `group` is the expected state and carries over from step to step, so a step names only what it
  // changes. After the renaming to 'Баня', the two members and their count are still compared, and
  // an unwanted side effect fails the test as well.
  const agree = async (change: object, apps = all) => {
    group = { ...group, ...change };
    const everywhere = () => apps.map(({ shown }) => shown(roomId));
    await vi.waitFor(() => expect(everywhere()).toEqual(apps.map(() => group)));
  };
  // Ilya's app is the one that sleeps, so `ask` must come from someone else. Its result is not
  // looked at: a request that changed nothing shows when agree runs out of time.
  const step = async (ask: () => Promise<unknown>, change: object) => {
    if (isAway) ilya.sleep();
    await ask();
    if (isAway) ilya.wake();
    await agree(change);
  };
  await agree({});

  // The list names only members who were given a role. Anna, who made the group, does not appear
  // in it.
  const admin = { roles: [{ userId: ILYA, role: 'admin' }] };
  const three = { members: [ANNA, ILYA, VERA], count: 3 };
  const two = { members: [ANNA, ILYA], count: 2 };
  await step(() => dispatch(api.addUsersToRoom(roomId, [VERA])), three);
  await step(() => dispatch(api.removeUserFromRoom(roomId, VERA)), two);
  await step(() => dispatch(api.renameRoom(roomId, 'Баня')), { name: 'Баня' });
  await step(() => dispatch(api.changeRoomAvatar(roomId, '/a.png')), { avatar: '/a.png' });
  await step(() => dispatch(api.setRoomRole(roomId, ILYA, 'admin')), admin);

  // Made outside of step, because Ilya asks for it himself and has to be awake. He is admin at
  // this point through the step before.
  const code = (await ilya.dispatch(ilya.api.createRoomInvite(roomId)))!;
  // Vera's app is not in `all`, so agree does not look at it. That is why her own list is checked
  // separately after she leaves, and why she is closed by name at the end.
  const vera = await openProfile(server, VERA);
  await step(() => vera.dispatch(vera.api.joinRoomByInvite(code)), three);
  await step(() => vera.dispatch(vera.api.leaveRoom(roomId)), two);
  expect(vera.shown(roomId).isListed).toBe(false);
  await step(() => dispatch(api.deleteRoomAvatar(roomId)), { avatar: '' });
  await step(() => dispatch(api.setRoomRole(roomId, ILYA, null)), { roles: [] });

  // The keys must be there with undefined, since spreading them over `group` is what removes the
  // earlier values. Left out, the name 'Баня' would still be expected after the deletion.
  const nothing = { name: undefined, avatar: undefined, members: undefined, count: undefined };
  const gone = { isListed: false, ...nothing, roles: undefined };
  await step(() => dispatch(api.deleteRoom(roomId)), gone);
  expect(server.complaints).toEqual([]);
  for (const app of [...all, vera]) app.close();
  await server.close();
});
