// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { aMoment } from '../../test/aMoment';
import { startClient } from '../../test/client';

/** Whatever logout calls, by file, so that a test can break it. */
const loadParts = async () => ({
  calls: await import('@/calls/control/reset'),
  contacts: await import('@/people/contacts/syncState'),
  notifications: await import('@/notifications/cleanup'),
  push: await import('@/notifications/registration/registration'),
  session: await import('@/store/sameSession'),
  storage: await import('@/lib/storage'),
});

/**
 * All tests share this server and client, so each one signs in for itself and ends signed out.
 */
let server: LocalServer;
let app: Awaited<ReturnType<typeof openApp>>;

/**
 * `initialState` comes from a store of its own that no test touches, which gives the state after a
 * logout something fresh to be compared with.
 */
const openApp = () =>
  startClient(server, async () => ({
    ...(await import('./connect')),
    ...(await import('./logout')),
    ...(await import('./priming')),
    ...(await import('@/navigation/handedOver')),
    ...(await import('@/store/sameSession')),
    ...(await import('./token')),
    ...(await import('@/messages/outbox/sendMessage')),
    parts: await loadParts(),
    initialState: (await import('@/store/store')).createStore().getState(),
  }));

/**
 * Waits for the chats too, so that a logout meets a session that is fully set up and not one still
 * loading.
 */
const signIn = async (userId: number) => {
  await app.dispatch(app.api.applyToken(server.tokenFor(userId)));
  await vi.waitFor(() => {
    expect(app.state().auth.phase).toBe('authenticated');
    expect(app.state().chats.loaded).toBe(true);
  });
};

beforeAll(async () => {
  server = await startServer({ quiet: true });
  app = await openApp();
  await app.open();
});
afterEach(() => vi.restoreAllMocks());
afterAll(async () => {
  app.close();
  await server.close();
  // Looked at last, so a complaint from any of the tests fails the run.
  expect(server.complaints).toEqual([]);
});

type Parts = Awaited<ReturnType<typeof loadParts>>;

/**
 * Takes the names while the table is built and the modules only inside the test, when the client
 * has loaded them. The spy is returned so that the test can check that logout really got to the
 * broken step.
 */
const breaking =
  <Part extends keyof Parts>(part: Part, name: keyof Parts[Part]) =>
  (parts: Parts) =>
    vi
      .spyOn(parts[part] as Record<string, () => unknown>, name as string)
      .mockImplementation(() => {
        // Thrown at once and not as a rejected promise; the storage rows below cover rejections.
        throw new Error('broken');
      });

/** The second one has to run all the same. */
const breakingOneOfTwo = ({ session }: Parts) => {
  session.atLogout('broken', () => {
    throw new Error('broken');
  });
  // Returned in place of the throwing one, so the test checks that this one was called.
  const next = vi.fn();
  session.atLogout('next', next);
  return next;
};

/** They belong to the device, not to the user. */
const settings = [
  'device_uuid',
  'left_tokens',
  'push_enabled',
  'secure_accessible_migrated:auth_jwt',
];

// Each row has a name, a way to break one step and the storage keys that this step then leaves
// behind; without a third entry nothing but the settings may remain.
test.each([
  ['nothing', () => undefined],
  ['the push receiver', breaking('push', 'removePushReceiver')],
  ['the push service', breaking('push', 'endPushesBut'), ['push_owner']],
  ['the notifications', breaking('notifications', 'clearNotificationsOnLogout')],
  ['the calls', breaking('calls', 'resetCallsOnLogout')],
  ['what a module forgets', breakingOneOfTwo],
  ['the contact sync', breaking('contacts', 'clearContactsSyncState'), ['contacts_book_hash_v2']],
  [
    'the deletion of the token',
    ({ storage }: Parts) => vi.spyOn(storage.secureStorage, 'remove').mockRejectedValue('stuck'),
  ],
  [
    'the deletion of a cached chat',
    ({ storage }: Parts) => vi.spyOn(storage.cacheStorage, 'remove').mockRejectedValueOnce('stuck'),
  ],
])('when %s fails, the user is signed out all the same', async (_, breakIt, left = []) => {
  const { api, dispatch, Messenger, state, storage } = app;
  await signIn(1);
  // Proves that there is a token to delete; otherwise finding none after the logout would mean
  // nothing.
  expect(storage.get('secure:auth_jwt')).toBe(state().auth.jwt);
  // Planted by hand, so that there is a cached chat and a contact hash to remove whatever the
  // sign-in has stored.
  storage.set('chatcache:1:1:index', 'Анна').set('chatcache:1:1:tail:user:2', 'Привет');
  storage.set('contacts_book_hash_v2', 'hash');

  // Broken only after the sign-in, because `applyToken` runs `forgetOthers`, which uses some of
  // the same functions.
  const broken = breakIt(api.parts);
  await dispatch(api.logout());
  if (broken) expect(broken).toHaveBeenCalled();
  expect(await api.loadSession()).toEqual({ status: 'none', hasExpired: false });
  const { auth } = api.initialState;
  // Compares the whole state: apart from the phase, nothing may differ from a store that was never
  // used.
  expect(state()).toEqual({ ...api.initialState, auth: { ...auth, phase: 'loggedOut' } });
  expect(Messenger.getToken()).toBeNull();
  expect(Messenger.isConnected()).toBe(false);
  expect(api.isSessionPrimed()).toBe(false);

  // An entry with an empty value counts as removed.
  const kept = [...storage].filter(([, value]) => value !== '').map(([key]) => key);
  expect(kept.filter((key) => !settings.includes(key))).toEqual(left);
  // The next row uses the same storage and would find these leftovers.
  for (const key of left) storage.delete(key);
});

test('a step that hangs holds the logout up for a while only', async () => {
  const { api, dispatch, state } = app;
  await signIn(1);
  vi.spyOn(api.parts.push, 'endPushesBut').mockReturnValueOnce(new Promise(() => undefined));
  // Faked only now, as signing in needs real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const done = dispatch(api.logout());
  // The clock may jump only once logout has reached the hanging step; earlier, its time limit
  // might not be running yet.
  await vi.waitFor(() => expect(api.parts.push.endPushesBut).toHaveBeenCalled());
  await vi.advanceTimersByTimeAsync(15_000);
  // What is left of the logout runs on real time again.
  vi.useRealTimers();
  await done;
  expect(state().auth.phase).toBe('loggedOut');
});

test('a return to the foreground cannot undo it half-way', async () => {
  const { api, dispatch, Messenger, state } = app;
  await signIn(1);
  const { jwt } = state().auth;
  // Plays the return to the foreground: it connects with the old token while the logout is under
  // way.
  vi.spyOn(api.parts.push, 'endPushesBut').mockImplementationOnce(() =>
    Messenger.authenticated(jwt!),
  );
  await dispatch(api.logout());
  expect(Messenger.getToken()).toBeNull();
  expect(Messenger.isConnected()).toBe(false);
  expect(await api.loadSession()).toEqual({ status: 'none', hasExpired: false });
  expect(state().auth.phase).toBe('loggedOut');
});

test('what was picked to be published is nothing that the next user finds', async () => {
  const { api, dispatch } = app;
  await signIn(1);
  api.handOver('photo');
  expect(api.isHandedOver('photo')).toBe(true);
  await dispatch(api.logout());
  expect(api.isHandedOver('photo')).toBe(false);
});

test('the next user asks the server for the same as on a new phone', async () => {
  const VERA = 3;
  // Counts only what arrives from here on and under this user's id, so other users' requests don't
  // matter. The questions are sorted because their order may vary.
  const questionsOn = async ({ api, dispatch }: typeof app) => {
    const before = server.received.length;
    await dispatch(api.applyToken(server.tokenFor(VERA)));
    // `applyToken` doesn't wait for all the requests that a session starts, so they get a moment
    // to arrive.
    await aMoment(100);
    const asked = server.received.slice(before).filter(({ userId }) => userId === VERA);
    await dispatch(api.logout());
    return asked.map(({ payload }) => JSON.stringify(payload)).sort();
  };
  // This client has had no user before, so its questions are the measure. The shared one has just
  // had user 1, and anything remembered from them would show as a question missing or added.
  const newPhone = await openApp();
  const expected = await questionsOn(newPhone);
  await signIn(1);
  await app.dispatch(app.api.logout());
  expect(await questionsOn(app)).toEqual(expected);
});

test('what waits to be sent is not sent by the next user', async () => {
  const { api, dispatch } = app;
  await signIn(1);
  // A refusal that may be retried leaves the message waiting, which is the state that the logout
  // has to deal with.
  server.faults.refuseNext('message', ['BUSY'], { retryable: true });
  await dispatch(api.sendMessage(2, 'user', 'Секрет'));
  await dispatch(api.logout());

  await signIn(3);
  const senders = server.received.filter(({ type }) => type === 'message');
  // One entry means that user 1's refused attempt is the only message the server ever got, with
  // none under user 3.
  expect(senders.map(({ userId }) => userId)).toEqual([1]);
  await dispatch(api.logout());
});

test('a session outlives its token, but neither a logout nor its repetition', async () => {
  const { api, dispatch, state } = app;
  await signIn(1);
  // The mark is taken before the token is renewed and has to hold across that.
  const stillSame = api.sessionMark(state);
  dispatch(api.applyExtendedToken(server.tokenFor(1)));
  expect(stillSame()).toBe(true);

  const unregistrations = () =>
    server.received.filter(({ type }) => type === 'removePushReceiver').length;
  // Earlier logouts have unregistered as well, so only the difference counts.
  const before = unregistrations();
  // Two logouts at once have to do the work of one.
  await Promise.all([dispatch(api.logout()), dispatch(api.logout())]);
  expect(unregistrations()).toBe(before + 1);
  await signIn(1);
  // The same user again is still a new session.
  expect(stillSame()).toBe(false);
});
