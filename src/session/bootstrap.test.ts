// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { startClient } from '../../test/client';

/**
 * Both are new for each test. A test that starts the app again puts the new one into `app`, so
 * that `afterEach` closes the right one.
 */
let server: LocalServer;
let app: Awaited<ReturnType<typeof openApp>>;

/**
 * The modules are imported only when `load` is called, which leaves the moment to the client. A
 * storage from an earlier app carries over what that one has saved.
 */
const openApp = async (storage?: Map<string, string>) => {
  const load = async () => ({
    ...(await import('./invitations/redeemAndEnter')),
    ...(await import('./recheckPhone')),
    ...(await import('./token')),
    ...(await import('@/lib/storage')),
    ...(await import('./connect')),
    ...(await import('./logout')),
    ...(await import('./priming')),
  });
  const client = await startClient(server, load, storage);
  return { ...client, auth: () => client.state().auth };
};

/**
 * Counts from the server's start, so tests that care about one step compare the count before and
 * after it.
 */
const asked = (type: string) => server.received.filter((request) => request.type === type).length;

// Person 1 has a saved token, but nothing is restored until a test calls `open`.
beforeEach(async () => {
  server = await startServer({ quiet: true });
  app = await openApp();
  await app.api.saveToken(server.tokenFor(1));
});
// Complaints are looked at last, so one that the server noted fails even a test whose own checks
// have passed.
afterEach(async () => {
  app.close();
  await server.close();
  expect(server.complaints).toEqual([]);
});

test('storage that cannot be read now is read when the app comes back', async () => {
  const { api, auth, Messenger, open } = app;
  // Only the first read fails; later ones reach the real storage and find the token.
  vi.spyOn(api.secureStorage, 'get').mockRejectedValueOnce(new Error('locked'));
  await open();
  expect(auth().phase).toBe('unknown');
  expect(Messenger.socket).toBeNull();
  // The two calls of a quick return make one session.
  await Promise.all([open(), open()]);
  // The return to the app has to do this: by default `waitFor` gives up after one second, while
  // the retry of `bootstrap` comes after three.
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
});

test('storage that stays unreadable leads to the sign-in, and the next start can read it', async () => {
  const { api, auth, open, storage } = app;
  // With `setTimeout` faked, the retry can be run at once instead of after three seconds.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const read = vi.spyOn(api.secureStorage, 'get').mockRejectedValue(new Error('no key'));
  await open();
  expect(auth().phase).toBe('unknown');
  // Runs the second try. It knows of no token and the app is in view, so it stops retrying and
  // prepares the sign-in.
  vi.runAllTimers();
  vi.useRealTimers();
  await vi.waitFor(() => expect(auth().phase).toBe('loggedOut'));
  read.mockRestore();

  // The same storage in a new app stands for the next start. Unreadable storage doesn't count as a
  // logout, so the token is still there.
  app.close();
  app = await openApp(storage);
  await app.open();
  await vi.waitFor(() => expect(app.auth().phase).toBe('authenticated'));
});

// The two reasons for `bootstrap` to retry without end: a token is known to be there, or nobody is
// looking at the app.
test.each([
  ['whose token can be read', 'cacheStorage', 'visible'],
  ['whose phone only rings', 'secureStorage', 'hidden'],
] as const)(
  '%s stays signed in, however long the rest can’t be',
  async (_, storage, visibility) => {
    const { api, auth, open } = app;
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    // A hidden page makes the app's state something other than `active`, which is what `isUnseen`
    // asks about.
    const look = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(visibility);
    const read = vi.spyOn(api[storage], 'get').mockRejectedValue(new Error('locked'));
    await open();
    // Each failed try sets the timer for the next, so nine seconds go by in three steps. The async
    // form lets the promises between the timers settle.
    for (let i = 0; i < 3; i++) await vi.advanceTimersByTimeAsync(3000);
    expect(auth().phase).toBe('unknown');
    read.mockRestore();
    // The fourth retry is the first that can read the storage.
    await vi.advanceTimersByTimeAsync(3000);
    vi.useRealTimers();
    look.mockRestore();
    await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
  },
);

test('a session without an admission waits for a key, and is set up when it has one', async () => {
  const { api, auth, dispatch, Messenger, open } = app;
  server.world.invitationMode = 'entry';
  server.world.people.get(1)!.admitted = false;
  await open();
  await vi.waitFor(() => expect(auth().phase).toBe('inviteRequired'));
  expect(Messenger.isConnected()).toBe(false);
  // Waiting for a key is no logout, so the token stays.
  expect(auth().jwt).not.toBeNull();

  expect(api.isSessionPrimed()).toBe(false);

  // An earlier try that got no connection leaves the token behind.
  Messenger.updateToken(auth().jwt!);
  // A refused key must not load any lists, so this count has to stay the same.
  const lists = asked('getGroupsAndContacts');
  expect(await dispatch(api.redeemAndEnter('zzzz-zzzz'))).toBe(false);
  expect(asked('getGroupsAndContacts')).toBe(lists);

  // Counted just before the right key, so that the one request more belongs to the set-up that
  // follows it.
  const before = asked('getMyChannels');
  expect(await dispatch(api.redeemAndEnter('aaaa-2222'))).toBe(true);
  await vi.waitFor(() => expect(auth().phase).toBe('authenticated'));
  await vi.waitFor(() => expect(asked('getMyChannels')).toBe(before + 1));
});

test('an unconfirmed phone is checked again until it is confirmed', async () => {
  const { api, auth, dispatch, Messenger, open } = app;
  const anna = server.world.people.get(1)!;
  anna.phoneConfirmed = false;
  await open();
  await vi.waitFor(() => expect(auth().phase).toBe('phoneRequired'));
  expect(Messenger.isConnected()).toBe(false);
  expect(api.isSessionPrimed()).toBe(false);

  expect(await dispatch(api.recheckPhone())).toBe('denied');
  // The phone is confirmed by now, but the answer can't arrive. That gives `unknown`, not
  // `denied`, and leaves the phase as it was.
  const cutOff = vi.spyOn(Messenger, 'emit').mockRejectedValue(new Error('timeout'));
  anna.phoneConfirmed = true;
  expect(await dispatch(api.recheckPhone())).toBe('unknown');
  expect(auth().phase).toBe('phoneRequired');
  cutOff.mockRestore();
  expect(await dispatch(api.recheckPhone())).toBe('open');
  expect(auth().phase).toBe('authenticated');
});

test('a gate that closes during an attempt to connect is no lost connection', async () => {
  const { api, dispatch, state } = app;
  // Not awaited yet, so that the gate closes while the attempt is still under way.
  const attempt = dispatch(api.connectAuthenticated(server.tokenFor(1)));
  dispatch(api.enterDenied());
  await attempt;
  expect(state().connection.status).toBe('connecting');
});

test('a renewed token takes the place of the old one everywhere', async () => {
  const { api, auth, dispatch, Messenger, open, storage } = app;
  const day = 24 * 3600 * 1000;
  // Past half of its life, the server renews a token at once.
  vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() - 20 * day);
  // Has to come right after the mocked clock, which gives the earlier time only once: this token
  // is then twenty days old, and all later times are real.
  const old = server.tokenFor(1);
  await api.saveToken(old);
  await open();
  await vi.waitFor(() => expect(asked('setToken')).toBe(1));
  // The store, the storage and the connection must all hold the same new token.
  const { jwt } = auth();
  expect(jwt).not.toBe(old);
  expect(storage.get('secure:auth_jwt')).toBe(jwt);
  expect(Messenger.getConnectedToken()).toBe(jwt);

  // Neither a text that is no token nor a valid token of another person may replace the one of
  // person 1.
  for (const foreign of ['nonsense', server.tokenFor(2)]) {
    dispatch(api.applyExtendedToken(foreign));
    expect(auth().jwt).toBe(jwt);
  }
});
