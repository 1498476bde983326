// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { aMoment } from '../../test/aMoment';
import { startClient } from '../../test/client';

let server: LocalServer;

beforeAll(async () => {
  server = await startServer({ quiet: true });
});
afterAll(() => server.close());

/**
 * The modules are passed as a loader and not imported at the top, so startClient decides when they
 * are loaded.
 */
const start = (storage?: Map<string, string>) =>
  startClient(
    server,
    async () => ({
      ...(await import('@/lib/config')),
      ...(await import('@/messages/requests')),
      ...(await import('@/session/token')),
    }),
    storage,
  );

/** Opens the app on the same phone where the server can't be reached. */
const openOffline = async (storage: Map<string, string>, userId: number) => {
  const client = await start(storage);
  await client.api.saveToken(server.tokenFor(userId));
  // The address is swapped after the start and before open(), so the connection goes to port 1 of
  // the device itself and fails. That failure is the 'error' status which the test expects.
  Object.assign(client.api.config, { socketUrl: 'http://127.0.0.1:1' });
  await client.open();
  client.close();
  return client.state();
};

const leave = async () => {
  // In jsdom visibilityState is a getter, hence the spy on 'get'. It reports hidden only while the
  // listeners run; the short wait afterwards gives the work they started time to finish.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  visibility.mockRestore();
  await aMoment(20);
};

test('the app opens with what it showed last, before it connects, and only to the same user', async () => {
  const client = await start();
  await client.openAs(1);
  await client.dispatch(client.api.loadHistory(2, 'user'));
  const { chats, messages } = client.state();
  await leave();
  client.close();
  const { storage } = client;

  // Each opening gets its own copy of the storage, so nothing that one opening writes can reach
  // the next.
  const reopened = await openOffline(new Map(storage), 1);
  expect(reopened.connection.status).toBe('error');
  expect(reopened.chats.items.toArray()).toEqual(chats.items.toArray(30));
  const shown = messages.byChat.get('user:2')!;
  expect(reopened.messages.byChat.get('user:2')).toMatchObject({ ids: shown.ids, loaded: true });
  const { entities } = reopened.messages.byChat.get('user:2')!;
  for (const id of shown.ids) expect(entities.get(id)).toEqual(shown.entities.get(id));

  const others = await openOffline(new Map(storage), 2);
  // Sizes can't be negative, so a sum of 0 proves that each of the three is empty.
  expect(others.chats.items.size + others.messages.byChat.size + others.users.entities.size).toBe(
    0,
  );

  // Half of each value under chatcache: is cut away, 100 characters becoming 50. Other keys stay
  // whole, so only the reading of the cache is put to the test.
  const torn = [...storage].map(([key, value]): [string, string] =>
    key.startsWith('chatcache:') ? [key, value.slice(0, value.length / 2)] : [key, value],
  );
  const damaged = await openOffline(new Map(torn), 1);
  // The phase shows that the app went on with signing in although its cache couldn't be used.
  expect(damaged.auth.phase).toBe('authenticating');
  expect(damaged.chats.items.size + damaged.messages.byChat.size).toBe(0);
});
