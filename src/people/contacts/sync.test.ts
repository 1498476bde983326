// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../../server/start';
import { startClient, type StorageAccess } from '../../../test/client';

/**
 * Written out here because syncState does not export its keys. They have to match the ones there,
 * or these tests would look at entries that nobody writes.
 */
const CONSENT = 'contacts_upload_consent';
const BOOK = 'contacts_book_hash_v2';

let server: LocalServer;
beforeEach(async () => {
  server = await startServer({ quiet: true });
  localStorage.setItem('phone:contacts_access', 'granted');
});
// A complaint the server has noted fails the test, even if all its own expectations held.
afterEach(async () => {
  await server.close();
  expect(server.complaints).toEqual([]);
});

/** Each call is a new run of the app on the phone with this storage. */
const startApp = (storage: Map<string, string>, access?: StorageAccess) =>
  startClient(
    server,
    async () => ({
      ...(await import('./sync')),
      ...(await import('@/session/connect')),
      ...(await import('@/session/logout')),
      addressBook: await import('@/platform/addressBook'),
    }),
    storage,
    access,
  );

/**
 * Counts what has reached the server, refused uploads included.
 */
const uploads = () => server.received.filter(({ type }) => type === 'saveMobileContacts');

test('the book goes out with the consent only, once, and again when it has changed', async () => {
  const storage = new Map<string, string>();
  const first = await startApp(storage);
  const { api, dispatch } = first;
  await first.openAs(1);
  const look = vi.spyOn(api.addressBook, 'getContactsPermission');
  // Force gets past the latch and the fingerprint, but not past the consent: without it not even
  // the permission is looked up.
  expect(await dispatch(api.syncDeviceContacts(true))).toBe(false);
  expect(look).not.toHaveBeenCalled();

  storage.set(CONSENT, '1');
  // A refusal is an answer, too, so it sets the latch. The second call stops there, which leaves
  // one upload, and no fingerprint is stored.
  server.faults.refuseNext('saveMobileContacts', ['BUSY']);
  expect(await dispatch(api.syncDeviceContacts())).toBe(false);
  expect(await dispatch(api.syncDeviceContacts())).toBe(false);
  expect(uploads()).toHaveLength(1);
  first.close();

  // The latch lives in memory and is clear again in a new run. As the refused book left no
  // fingerprint, it goes out now and makes the second upload.
  const second = await startApp(storage);
  await second.openAs(1);
  expect(await second.dispatch(second.api.syncDeviceContacts())).toBe(true);
  expect(uploads()).toHaveLength(2);
  second.close();

  // Now the stored fingerprint matches, so the unchanged book stays here until force skips that
  // comparison.
  const third = await startApp(storage);
  await third.openAs(1);
  expect(await third.dispatch(third.api.syncDeviceContacts())).toBe(false);
  expect(uploads()).toHaveLength(2);
  expect(await third.dispatch(third.api.syncDeviceContacts(true))).toBe(true);
  third.close();
});

test('a lost answer is no answer: the next occasion tries again', async () => {
  const app = await startApp(new Map([[CONSENT, '1']]));
  const { api, dispatch, Messenger } = app;
  await app.openAs(1);
  // Fails one call only. No answer means that the latch stays clear, so the next call in the same
  // run may send the book.
  const emit = vi.spyOn(Messenger, 'emit').mockRejectedValueOnce(new Error('timeout'));
  expect(await dispatch(api.syncDeviceContacts())).toBe(false);
  emit.mockRestore();
  expect(await dispatch(api.syncDeviceContacts())).toBe(true);
  app.close();
});

test('what one user agrees to is never done in the name of the next', async () => {
  const storage = new Map<string, string>();
  const app = await startApp(storage);
  const { api, dispatch } = app;
  await app.openAs(1);

  // The session ends while the system still asks, and while the book is being read.
  vi.spyOn(api.addressBook, 'requestContactsPermission').mockImplementationOnce(async () => {
    // Swaps user 1 for user 2 inside the permission request, so the yes comes back to a session
    // other than the one that asked.
    await dispatch(api.logout());
    await dispatch(api.applyToken(server.tokenFor(2)));
    return true;
  });
  expect(await dispatch(api.allowContactsUpload())).toBeFalsy();
  expect(storage.get(CONSENT)).not.toBe('1');

  storage.set(CONSENT, '1');
  // User 2 agrees within one unbroken session, so this makes the first upload.
  await dispatch(api.allowContactsUpload());
  expect(uploads()).toHaveLength(1);
  const { fetchDeviceContacts } = api.addressBook;
  vi.spyOn(api.addressBook, 'fetchDeviceContacts').mockImplementationOnce(async () => {
    await dispatch(api.logout());
    await dispatch(api.applyToken(server.tokenFor(3)));
    return fetchDeviceContacts();
  });
  expect(await dispatch(api.syncDeviceContacts(true))).toBeFalsy();
  // The book was read, but the session check before the request stopped it: the count stays at
  // one.
  expect(uploads()).toHaveLength(1);
  // Both entries are empty after the change of user, and the interrupted sync has not written its
  // fingerprint afterwards.
  expect([storage.get(CONSENT), storage.get(BOOK)]).toEqual(['', '']);
  app.close();
});

test.each([
  ['the same user keeps', 1, '1', 0],
  ['somebody else does not get', 2, '', 0],
  ['nor does somebody on a phone that cannot read it at first get', 2, '', 1],
])('after a token that had merely expired, %s the consent', async (_, userId, consent, faults) => {
  // Expired a minute ago, but it still names user 1, which is what the next user can be compared
  // with.
  const claims = { user: 1, exp: Date.now() / 1000 - 60 };
  const token = `e30.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.c2ln`;
  const storage = new Map([
    ['secure:auth_jwt', token],
    [CONSENT, '1'],
    [BOOK, 'd38e5c8c'],
  ]);
  // Counts the failures still to come. With 1 the next access to the secure store throws and the
  // later ones work; with 0 none throws.
  let left = 0;
  const app = await startApp(storage, async (store) => {
    if (store === 'secure' && left-- > 0) throw new Error('locked');
  });
  await app.open();
  // Set only after the app has opened, so that the failure hits the sign-in and not the start.
  left = faults;
  await app.dispatch(app.api.applyToken(server.tokenFor(userId)));
  await vi.waitFor(() => expect(app.state().chats.loaded).toBe(true));
  expect(storage.get(CONSENT)).toBe(consent);
  app.close();
});
