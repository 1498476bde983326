// @vitest-environment jsdom
import { config } from '@/lib/config';
import { getDeviceUuid } from '@/lib/device';
import { pauses } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { cacheStorage } from '@/lib/storage';
import { shade } from '@/platform/push/notifications.web';
import type * as pushMessaging from '@/platform/push/pushMessaging';
import { getFcmToken, renewToken } from '@/platform/push/pushMessaging.web';
import { authActions } from '@/session/slice';
import { connectionActions } from '@/store/connectionSlice';
import { resetData } from '@/store/rootReducer';
import { endSession } from '@/store/sameSession';
import { createStore } from '@/store/store';

import {
  arePushesFor,
  disablePush,
  enablePush,
  refreshPushRegistrationForVoip,
  relinkPushReceiver,
  restorePushPreference,
} from './registration';
import { startServer, type LocalServer } from '../../../server/start';
import { aMoment } from '../../../test/aMoment';

/**
 * The mock factory below is lifted above the imports, so the flag it reads has to be created by
 * vi.hoisted. Tests switch it while they run.
 */
const phone = vi.hoisted(() => ({ hasPushService: true }));
vi.mock('@/platform/push/pushMessaging', async (original) => {
  const browser = await original<typeof pushMessaging>();
  return {
    ...browser,
    hasPushService: async () => phone.hasPushService,
    getFcmToken: async () => (phone.hasPushService ? browser.getFcmToken() : null),
  };
});

const ANNA = 1;
const BORIS = 2;
/**
 * Taken before the spy is set; otherwise the replacement below would call itself.
 */
const realTimeout = setTimeout;

let server: LocalServer;
let store: ReturnType<typeof createStore>;
let uuid: string;

/**
 * Undefined until the push service has registered the device; the receiver is added later, by the
 * realtime server.
 */
const device = () => server.world.pushDevices.get(uuid);
const asked = (type: string) => server.received.filter((request) => request.type === type).length;

beforeAll(async () => {
  pauses.firstMs = 5;
  server = await startServer({ quiet: true });
  uuid = await getDeviceUuid();
});

beforeEach(async () => {
  // Tests point these addresses at nowhere, and config is shared, so they are set anew each time.
  Object.assign(config, {
    socketUrl: server.url,
    pushRegisterUrl: `${server.url}/api/push/register`,
    pushUnregisterUrl: `${server.url}/api/push/unregister`,
  });
  // The five seconds before the server is asked pass at once.
  const passing = (run: () => void, ms?: number, ...args: []) =>
    realTimeout(run, ms === 5000 ? 20 : ms, ...args);
  // Only the delay before the binding is shortened, to 20 ms; the 15 seconds allowed to the push
  // service keep their length.
  vi.spyOn(globalThis, 'setTimeout').mockImplementation(passing as never);
  server.received.length = 0;
  server.world.pushDevices.clear();
  // A missing preference counts as on. The owner of the push token, in storage and in the module,
  // isn't reset here and outlives a test.
  await cacheStorage.remove('push_enabled');
  store = createStore();
  store.dispatch(authActions.tokenReceived({ jwt: '', userId: ANNA }));
  store.dispatch(connectionActions.setStatus('connected'));
  await Messenger.authenticated(server.tokenFor(ANNA));
});

afterEach(() => {
  vi.restoreAllMocks();
  server.faults.clear();
  Messenger.disconnect();
});

afterAll(async () => {
  await server.close();
  expect(server.complaints).toEqual([]);
});

test('a new device registers, and a little later gets the pushes', async () => {
  await store.dispatch(restorePushPreference(ANNA));
  expect(store.getState().push).toMatchObject({ enabled: true, permission: 'granted' });
  expect(await cacheStorage.get('push_enabled')).toBe('1');
  expect(device()).toMatchObject({ deviceToken: expect.any(String) });
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
});

test('a phone that takes its time to store the choice gets the pushes, too', async () => {
  const set = cacheStorage.set.bind(cacheStorage);
  // Storing takes 60 ms, longer than the 20 ms before the binding. If the binding were scheduled
  // before the write, it would find pushes still off, count as settled and never ask the server.
  vi.spyOn(cacheStorage, 'set').mockImplementation(async (key, value) => {
    await aMoment(60);
    await set(key, value);
  });
  await store.dispatch(enablePush(ANNA));
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
});

test('a phone whose storage cannot be read at first gets the pushes, too', async () => {
  // The first read is that of the preference, so the whole restore fails once and has to be run
  // again.
  vi.spyOn(cacheStorage, 'get').mockRejectedValueOnce(new Error('busy'));
  await store.dispatch(restorePushPreference(ANNA));
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
});

test('whoever turned pushes off is left alone at the next start', async () => {
  await cacheStorage.set('push_enabled', '0');
  await store.dispatch(restorePushPreference(ANNA));
  expect(store.getState().push.enabled).toBe(false);
  expect(device()).toBeUndefined();
});

test('who had pushes gets them as soon as the push service can be reached, unless they turn them off', async () => {
  const { pushRegisterUrl } = config;
  const start = async () => {
    store.dispatch(connectionActions.setStatus('connected'));
    // A failed registration on a phone that has a push service leaves the wish pending, so it is
    // tried again. The restore isn't awaited, since the state in between is what counts.
    Object.assign(config, { pushRegisterUrl: `${server.url}/nowhere` });
    void store.dispatch(restorePushPreference(ANNA));
    await aMoment();
    expect(store.getState().push).toMatchObject({ enabled: false, pending: true });
  };
  await start();
  Object.assign(config, { pushRegisterUrl });
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
  expect(store.getState().push).toMatchObject({ enabled: true, pending: false });

  store.dispatch(resetData());
  store.dispatch(authActions.tokenReceived({ jwt: '', userId: ANNA }));
  await start();
  await store.dispatch(disablePush(ANNA));
  // The service can be reached again only after the switch-off, so a leftover try that went on
  // would register the device within the next 100 ms.
  Object.assign(config, { pushRegisterUrl });
  await aMoment(100);
  expect(store.getState().push).toMatchObject({ enabled: false, pending: false });
  expect(device()?.receiver).toBeUndefined();
});

test('on a phone that can get none, pushes are off, and nobody waits for them', async () => {
  phone.hasPushService = false;
  await store.dispatch(restorePushPreference(ANNA));
  // Set back before the checks, so that a failing one doesn't leave the later tests without a push
  // service.
  phone.hasPushService = true;
  expect(store.getState().push).toMatchObject({ enabled: false, pending: false });
  expect(await cacheStorage.get('push_enabled')).toBeNull();
});

// The table is built before any store exists; the action reads the variable only when it is
// called.
test.each([
  ['stays', () => {}, true],
  ['turns pushes off', () => store.dispatch(disablePush(ANNA)), false],
  ['logs out', endSession, false],
])(
  'a new push token is made known as soon as that works, if the user %s',
  async (_, act, isToldOf) => {
    await store.dispatch(enablePush(ANNA));
    await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
    const { pushRegisterUrl } = config;
    Object.assign(config, { pushRegisterUrl: `${server.url}/nowhere` });
    renewToken();
    const token = await getFcmToken();
    void store.dispatch(refreshPushRegistrationForVoip());
    await aMoment();
    await act();
    // The server may have dropped a device whose token led nowhere.
    server.world.pushDevices.clear();
    Object.assign(config, { pushRegisterUrl });
    const told = { deviceToken: token, receiver: ANNA };
    if (isToldOf) await vi.waitFor(() => expect(device()).toEqual(told));
    await aMoment(100);
    expect(device()).toEqual(isToldOf ? told : undefined);
  },
);

test('a push token that is renewed during the first registration is made known, too', async () => {
  const set = cacheStorage.set.bind(cacheStorage);
  vi.spyOn(cacheStorage, 'set').mockImplementation(async (key, value) => {
    await aMoment();
    await set(key, value);
  });
  const enabling = store.dispatch(enablePush(ANNA));
  // The device is registered before the preference is written, and that write is slow here. The
  // token thus changes while pushes are pending but not yet enabled, when a renewal has to wait
  // and try again.
  await vi.waitFor(() => expect(device()).toBeDefined());
  renewToken();
  void store.dispatch(refreshPushRegistrationForVoip());
  await enabling;
  const told = { deviceToken: await getFcmToken(), receiver: ANNA };
  await vi.waitFor(() => expect(device()).toEqual(told));
});

test('without the push service nothing is turned on', async () => {
  // The user's switch makes a single try and then drops the pending state, unlike the restore at
  // the start.
  Object.assign(config, { pushRegisterUrl: `${server.url}/nowhere` });
  expect(await store.dispatch(enablePush(ANNA))).toBe(false);
  expect(store.getState().push.enabled).toBe(false);
  expect(await cacheStorage.get('push_enabled')).toBeNull();
});

test('a server that refuses for the moment is asked again', async () => {
  server.faults.refuseNext('addPushReceiver', ['BUSY']);
  await store.dispatch(enablePush(ANNA));
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
});

test('a silent server is asked until it answers', async () => {
  await store.dispatch(enablePush(ANNA));
  // Set within the 20 ms before the binding, so even its first request fails.
  const emit = vi.spyOn(Messenger, 'emit').mockRejectedValue(new Error('silent'));
  await vi.waitFor(() => expect(emit.mock.calls.length).toBeGreaterThan(3));
  emit.mockRestore();
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
});

test('a logout while pushes are being turned on, or right after, leaves them off', async () => {
  const enabling = store.dispatch(enablePush(ANNA));
  // This comes while the permission is being asked for. The session has changed by the time of the
  // answer, so not even the permission is noted.
  endSession();
  expect(await enabling).toBe(false);
  expect(store.getState().push).toMatchObject({ enabled: false, permission: 'undetermined' });

  await store.dispatch(enablePush(ANNA));
  store.dispatch(authActions.loggedOut());
  // Outlasts the 20 ms, so the binding has run and found nobody logged in. The count covers both
  // halves of the test.
  await aMoment(60);
  expect(asked('addPushReceiver')).toBe(0);
});

test.each([
  { service: true, server: true, isOff: true },
  { service: true, server: false, isOff: true },
  { service: false, server: true, isOff: true },
  { service: false, server: false, isOff: false },
])('turning off when these can be reached: %j', async (reachable) => {
  await store.dispatch(enablePush(ANNA));
  if (!reachable.service) Object.assign(config, { pushUnregisterUrl: `${server.url}/nowhere` });
  if (!reachable.server) server.faults.refuseNext('removePushReceiver', ['INTERNAL']);
  await store.dispatch(disablePush(ANNA));
  expect(store.getState().push.enabled).toBe(!reachable.isOff);
  expect(await cacheStorage.get('push_enabled')).toBe(reachable.isOff ? '0' : '1');
});

test('turning off holds when the connection returns only then', async () => {
  await store.dispatch(enablePush(ANNA));
  await vi.waitFor(() => expect(device()?.receiver).toBe(ANNA));
  // On reconnecting, pushes may still be marked as enabled, as the switch-off isn't through. Only
  // the note of who is leaving keeps this relink from binding the receiver again.
  const end = Messenger.on('connect', () => store.dispatch(relinkPushReceiver()));
  server.faults.cut(ANNA);
  await vi.waitFor(() => expect(Messenger.isConnected()).toBe(false));
  await store.dispatch(disablePush(ANNA));
  await aMoment();
  end();
  expect(device()?.receiver).toBeUndefined();
});

test('turning off works even when the choice cannot be kept', async () => {
  await store.dispatch(enablePush(ANNA));
  // Set after pushes were turned on, so only the write of "0" fails; that is logged, and the
  // switch still goes off.
  vi.spyOn(cacheStorage, 'set').mockRejectedValue(new Error('full'));
  await store.dispatch(disablePush(ANNA));
  expect(store.getState().push.enabled).toBe(false);
});

test('whoever comes next gets pushes only once those of the last user have ended', async () => {
  await store.dispatch(enablePush(ANNA));
  const before = device()?.deviceToken;
  endSession();
  store.dispatch(resetData());
  store.dispatch(authActions.tokenReceived({ jwt: '', userId: BORIS }));
  // The owner is kept outside the store, so the reset doesn't touch it: the phone's token still
  // counts as Anna's.
  expect([arePushesFor(null), arePushesFor(ANNA), arePushesFor(BORIS)]).toEqual([
    false,
    true,
    false,
  ]);

  const online = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(await store.dispatch(enablePush(BORIS))).toBe(false);
  // Anna's device has been taken off the list, but her token couldn't be deleted. She remains the
  // owner, and Boris isn't registered.
  expect(device()).toBeUndefined();
  online.mockRestore();
  // The phone shows it by itself.
  const shown = { data: null, sticky: false, banner: true, sound: true, onTap() {} };
  shade.post({ title: 'Вера', body: 'Для Анны', ...shown });
  expect(await store.dispatch(enablePush(BORIS))).toBe(true);
  expect(shade.entries()).toEqual([]);
  // A new token shows that the old one was deleted, so what is still sent to it can't reach Boris.
  expect(device()?.deviceToken).not.toBe(before);
  expect(arePushesFor(BORIS)).toBe(true);
});
