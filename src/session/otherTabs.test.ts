// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { startClient } from '../../test/client';

/**
 * The ids show up again as plain strings below: `push_owner` becomes '2' for Ilya, and the last
 * number in `chatcache:1:2:` is his id too.
 */
const [ANNA, ILYA, VERA] = [1, 2, 3];

let server: LocalServer;
/**
 * One map is handed to both tabs, so what one of them writes the other one reads.
 */
let storage: Map<string, string>;
let tabs: Awaited<ReturnType<typeof openTab>>[];

const openTab = () =>
  startClient(
    server,
    async () => ({
      ...(await import('./connect')),
      ...(await import('./logout')),
      ...(await import('@/messages/drafts/requests')),
    }),
    storage,
  );

beforeEach(async () => {
  server = await startServer({ quiet: true });
  storage = new Map();
  tabs = [await openTab(), await openTab()];
  for (const tab of tabs) await tab.openAs(ANNA);
});
afterEach(async () => {
  for (const tab of tabs) tab.close();
  await server.close();
  expect(server.complaints).toEqual([]);
});

const phase = (tab: (typeof tabs)[0]) => tab.state().auth.phase;

/** In one tab Anna leaves, and Ilya signs in. */
const switchUser = async ([, tab]: typeof tabs) => {
  await tab.dispatch(tab.api.logout());
  await tab.dispatch(tab.api.applyToken(server.tokenFor(ILYA)));
  // Waits until the change of user has settled in storage. The tests compare snapshots of it
  // afterwards, and a key still on its way in or out would spoil them.
  await vi.waitFor(() => {
    expect(phase(tab)).toBe('authenticated');
    expect([storage.has('left_tokens'), storage.get('push_owner')]).toEqual([false, '2']);
  });
  // Put there by hand for the old tab to spare: one key bears Ilya's id, the other names no user
  // at all.
  storage.set('chatcache:1:2:index', 'Чаты Ильи');
  storage.set('contacts_upload_consent', '1');
};

test.each([
  ['at once', () => window.dispatchEvent(new Event('storage'))],
  ['when the user comes back to it', () => document.dispatchEvent(new Event('visibilitychange'))],
  [
    'when it connects again',
    () => tabs[0].dispatch(tabs[0].api.connectAuthenticated(server.tokenFor(ANNA))),
  ],
  ['when its user logs out there, too', () => tabs[0].dispatch(tabs[0].api.logout())],
])('a tab whose user has changed in another one ends its session: %s', async (_, notice) => {
  const [old, other] = tabs;
  await switchUser(tabs);
  // Ilya's tab may write his chats at any time.
  const kept = () => [...storage].filter(([key]) => !key.startsWith('chatcache:1:2:')).sort();
  // Anna's tab may have written since she left.
  const before = kept().filter(([key]) => !key.startsWith('chatcache:1:1:'));
  // An edit right before the notice: nothing of it may be left in storage. `before` leaves out
  // Anna's chat keys but `kept()` doesn't, so the two match only once all of hers are gone.
  old.dispatch(old.api.draftEdited('user:3', 'Письмо Анны'));
  await notice();

  await vi.waitFor(() => expect(phase(old)).toBe('loggedOut'));
  await vi.waitFor(() => expect(kept()).toEqual(before));
  // `kept()` hides Ilya's chats, so they need a check of their own.
  expect(storage.has('chatcache:1:2:index')).toBe(true);
  expect(phase(other)).toBe('authenticated');
});

test('whoever signs in last stays, whichever tab it is in', async () => {
  const [first, second] = tabs;
  const tellTabs = () => window.dispatchEvent(new Event('storage'));
  await switchUser(tabs);
  tellTabs();
  await vi.waitFor(() => expect(phase(first)).toBe('loggedOut'));

  const token = server.tokenFor(VERA);
  await first.dispatch(first.api.applyToken(token));
  // The event carries no data, so the other tab has to find the new token in storage when it is
  // told.
  await vi.waitFor(() => expect(storage.get('secure:auth_jwt')).toBe(token));
  tellTabs();
  await vi.waitFor(() => expect(phase(second)).toBe('loggedOut'));
  // This tab's session is over already; logging out once more must not touch Vera's.
  await second.dispatch(second.api.logout());
  expect([phase(first), storage.get('secure:auth_jwt')]).toEqual(['authenticated', token]);
  expect(storage.has('chatcache:1:2:index')).toBe(false);
});
