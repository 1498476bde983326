// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../../server/start';
import { startClient } from '../../../test/client';

const KEY = 'user:2';

let server: LocalServer;

beforeAll(async () => {
  server = await startServer({ quiet: true });
});
afterAll(async () => {
  await server.close();
  expect(server.complaints).toEqual([]);
});

const startPhone = (storage?: Map<string, string>) =>
  startClient(
    server,
    async () => ({
      ...(await import('./requests')),
      ...(await import('@/session/connect')),
      ...(await import('@/session/logout')),
    }),
    storage,
  );

/**
 * Leaves out whatever else the app keeps in the same storage.
 */
const stored = (storage: Map<string, string>) =>
  [...storage.keys()].filter((key) => key.startsWith('unsaved_draft:'));

test('what was written without a connection outlives the app, but not a logout', async () => {
  const before = await startPhone();
  await before.openAs(1);
  // Closed before the edit, so the draft can't go out and has to survive in the storage.
  before.close();
  before.dispatch(before.api.draftEdited(KEY, 'В метро'));

  const after = await startPhone(before.storage);
  const held = () => after.state().drafts.byChat[KEY]?.text;
  // Keeps the new run from connecting, so that the text seen after `open` must come from the
  // storage.
  const connect = vi.spyOn(after.Messenger, 'authenticated').mockResolvedValue();
  await after.open();
  expect(held()).toBe('В метро');
  connect.mockRestore();
  await after.dispatch(after.api.connectAuthenticated(server.tokenFor(1)));
  await vi.waitFor(() => expect(server.world.people.get(1)!.drafts.get(KEY)?.text).toBe('В метро'));
  // Sending alone doesn't remove the record: it goes once the server's list shows the text, which
  // is read back after the save.
  await vi.waitFor(() => expect(stored(after.storage)).toEqual([]));
  expect(held()).toBe('В метро');

  after.dispatch(after.api.draftEdited(KEY, 'Тайна'));
  // The record is written with the edit itself, before the typing pause is over.
  await vi.waitFor(() => expect(stored(after.storage)).toHaveLength(1));
  await after.dispatch(after.api.logout());
  // A record left behind would be brought back by `restoreDrafts` when the same user returns.
  expect(stored(after.storage)).toEqual([]);
});
