// @vitest-environment jsdom
/** Whoever looks at a channel sees who runs it, also when they were away while that changed. */
import { ANNA, ILYA, startWorld, VERA } from './apps';
import { openOnlooker } from './onlooker';
import type { LocalServer } from '../server/start';

/**
 * Adds what a channel's screen asks for and what it shows to an app from openOnlooker. roleIn and
 * isAdmin read the state anew at each call, so the same helpers serve both as a condition that may
 * turn true later and as part of a snapshot.
 */
const openChannels = async (server: LocalServer, userId: number) => {
  const app = await openOnlooker(server, userId, async () => ({
    ...(await import('@/channels/requests')),
    ...(await import('@/channels/selectors')),
  }));
  const { api, dispatch, state } = app;
  const roleIn = (id: number) => api.selectChannelRole(id)(state());
  // Someone without a role gives null, which becomes an empty string here and so matches neither
  // name.
  const isAdmin = (id: number) => ['owner', 'admin'].includes(roleIn(id) ?? '');
  return {
    ...app,
    /** Keeps the channel's staff open, as its screen does. */
    look(id: number) {
      app.whenever(
        () => true,
        () => {
          void dispatch(api.loadMyChannels());
          void dispatch(api.loadChannelInfo(id));
        },
      );
      // The staff list is asked for only under the condition that this app's own state makes its
      // user owner or admin.
      app.whenever(
        () => isAdmin(id),
        () => void dispatch(api.loadChannelRoles(id)),
      );
    },
    // Reduces the state to plain values that can be compared between apps. A user who is not owner
    // or admin gets 'for others' in place of the list, so a list left over from an earlier role
    // does not count.
    shown: (id: number) => ({
      isLost: !!state().chats.deleted[`channel:${id}`],
      isListed: !!state().chats.items.get(`channel:${id}`),
      isSubscribed: state().channels.infoById[id]?.isSubscribed,
      role: roleIn(id),
      staff: isAdmin(id)
        ? api
            .selectChannelRoles(id)(state())
            .map(({ userId: member, role }) => [member, role])
        : 'for others',
    }),
  };
};

test.each([
  ['watches', false],
  ['is away at each step', true],
])('all agree on who runs a channel while one %s', async (_, isAway) => {
  const server = await startWorld();
  const [anna, tablet, ilya] = [
    await openChannels(server, ANNA),
    await openChannels(server, ANNA),
    await openChannels(server, ILYA),
  ];
  const made = await anna.dispatch(anna.api.createChannel('Огород'));
  const id = made.ok ? made.id : 0;
  await ilya.dispatch(ilya.api.subscribeChannel(id, true));
  const all = [anna, tablet, ilya];
  for (const app of all) app.look(id);

  type Role = 'owner' | 'admin' | 'staff';
  // Waits until each app shows what its user should see of this staff, in this order. With Ilya as
  // owner and Anna and Vera as staff, both of Anna's apps must show the role 'staff' and 'for
  // others', while Ilya's shows all three pairs.
  const agree = (...staff: [number, Role][]) => {
    const shownTo = (userId: number) => {
      const role = staff.find(([member]) => member === userId)?.[1] ?? null;
      const isAdmin = role === 'owner' || role === 'admin';
      const place = { isLost: false, isListed: true, isSubscribed: true };
      return { ...place, role, staff: isAdmin ? staff : 'for others' };
    };
    // The order of users has to match that of `all`, because the two arrays are compared position
    // by position.
    const expected = [ANNA, ANNA, ILYA].map(shownTo);
    return vi.waitFor(() => expect(all.map(({ shown }) => shown(id))).toEqual(expected));
  };
  // The request comes as a function so that it starts only after the app has gone to sleep. The
  // app put to sleep must be another than the one that asks.
  const whileAway = async (app: typeof anna, ask: () => Promise<{ ok: boolean }>) => {
    if (isAway) app.sleep();
    expect(await ask()).toMatchObject({ ok: true });
    if (isAway) app.wake();
  };
  const { api, dispatch } = anna;
  await agree([ANNA, 'owner']);

  await whileAway(ilya, () => dispatch(api.setChannelRole(id, ILYA, 'admin')));
  await agree([ANNA, 'owner'], [ILYA, 'admin']);
  await whileAway(ilya, () => dispatch(api.setChannelRole(id, VERA, 'staff')));
  await agree([ANNA, 'owner'], [ILYA, 'admin'], [VERA, 'staff']);
  await whileAway(ilya, () => dispatch(api.transferChannelOwnership(id, ILYA)));
  await agree([ILYA, 'owner'], [ANNA, 'admin'], [VERA, 'staff']);

  // From here on it is Anna's own standing that changes, so her second app is the one that goes
  // away.
  await whileAway(tablet, () => ilya.dispatch(ilya.api.setChannelRole(id, ANNA, 'staff')));
  await agree([ILYA, 'owner'], [ANNA, 'staff'], [VERA, 'staff']);

  const out = { isListed: false, isSubscribed: false, role: null };
  // Leaving the staff and unsubscribing have to end alike, with Anna out of the channel. She comes
  // back as a plain subscriber after each, so the second round starts without a role.
  for (const leave of [api.leaveChannelStaff(id, ANNA), api.subscribeChannel(id, false)]) {
    await whileAway(tablet, () => dispatch(leave));
    // In the second round the state before leaving equals the one after coming back. Without this
    // wait, a tablet that noticed neither would still pass the next check.
    await vi.waitFor(() => expect(tablet.shown(id)).toMatchObject(out));
    await whileAway(tablet, () => dispatch(api.subscribeChannel(id, true)));
    await agree([ILYA, 'owner'], [VERA, 'staff']);
  }

  await whileAway(tablet, () => ilya.dispatch(ilya.api.deleteChannel(id)));
  // isSubscribed is undefined rather than false, since the channel's info itself has to be gone
  // from the state.
  const gone = { isLost: true, isListed: false, isSubscribed: undefined, role: null };
  await vi.waitFor(() => {
    for (const { shown } of all) expect(shown(id)).toMatchObject(gone);
  });
  expect(server.complaints).toEqual([]);
  for (const app of all) app.close();
  await server.close();
});
