import { startServer, type LocalServer } from '../../server/start';
import * as clientLog from '@/lib/clientLog';
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { createStore } from '@/store/store';

import { attachSocketBridge } from './socketBridge';

const store = createStore();
let server: LocalServer;

beforeAll(async () => {
  server = await startServer({ quiet: true });
  Object.assign(config, { socketUrl: server.url });
  attachSocketBridge(store);
});
afterAll(async () => {
  Messenger.logout();
  await server.close();
});

const push = (raw: unknown) => Messenger.listeners.get('message')?.forEach((take) => take(raw));

test('the store follows the connection, and the session that the server starts', async () => {
  await Messenger.connectAnonymous();
  expect(store.getState().connection.status).toBe('connected');
  push({ type: 'start', data: { userId: 1 } });
  expect(store.getState().auth.userId).toBeNull();

  await Messenger.authenticated(server.tokenFor(2));
  await vi.waitFor(() => expect(store.getState().auth.phase).toBe('authenticated'));
  expect(store.getState().auth.userId).toBe(2);

  server.faults.cut();
  await vi.waitFor(() => expect(store.getState().connection.status).toBe('disconnected'));
  await vi.waitFor(() => expect(store.getState().connection.status).toBe('connected'), 5000);
});

test('a malformed event changes nothing and is reported once', () => {
  const report = vi.spyOn(clientLog, 'captureError').mockReturnValue();
  const before = store.getState();
  for (const [raw, kind] of [
    [null, 'null'],
    ['start', 'string'],
    [7, 'number'],
    [{ data: {} }, 'object'],
    [{ type: 5 }, 'object'],
  ] as const) {
    push(raw);
    const error = new Error(`socketBridge: malformed server event (${kind})`);
    expect(report).toHaveBeenLastCalledWith(error, 'socket');
  }
  expect(report).toHaveBeenCalledTimes(5);

  for (const raw of [{ type: 'unheardOf' }, { type: 'start' }, { type: 'constructor' }]) push(raw);
  push({ type: 'start', data: { userId: 'one' } });
  expect(report).toHaveBeenCalledTimes(5);
  expect(store.getState()).toBe(before);
});
