// @vitest-environment jsdom
import type { LocalServer } from '../../../server/start';
import { startClient } from '../../../test/client';
import { withFreshServer } from '../../../test/freshServer';

const [ANYA, MAX, NIKOLAI] = [1, 2, 4];

let server: LocalServer;
const apps = withFreshServer((fresh) => {
  server = fresh;
});

/** Without a network the app opens all the same. */
const start = async (storage?: Map<string, string>, { isOnline = true, user = ANYA } = {}) => {
  // The outbox is a module-level map, so each app needs module state of its own. The tests rely on
  // it when one app's map still holds a message and another's must be empty.
  const app = await startClient(
    server,
    async () => ({
      ...(await import('./outbox')),
      ...(await import('./sendMessage')),
      ...(await import('../requests')),
      ...(await import('@/lib/storage')),
      ...(await import('@/session/connect')),
      ...(await import('@/session/logout')),
    }),
    storage,
  );
  apps.push(app);
  const { Messenger, api, dispatch, state } = app;
  const connect = vi.spyOn(Messenger, 'authenticated');
  // Opening then goes on as if connected, though no connection is made. The stub is taken off
  // again below, so that a later `connect` really connects.
  if (!isOnline) connect.mockResolvedValue();
  // A storage handed on from an earlier app already holds ANYA's session, even if an expired one,
  // so nobody signs in again. Any other user has to.
  if (storage && user === ANYA) await app.open();
  else await app.openAs(user);
  connect.mockRestore();
  return {
    ...app,
    send: (text: string, to = MAX) => dispatch(api.sendMessage(to, 'user', text)),
    connect: () => dispatch(api.connectAuthenticated(server.tokenFor(user))),
    shown(peer = MAX) {
      const chat = state().messages.byChat.get(`user:${peer}`);
      const messages = chat?.ids.map((id) => chat.entities.get(id)!) ?? [];
      return messages.slice(-4).map(({ text, pending }) => [text, pending ? 'pending' : 'sent']);
    },
  };
};

const sent = () =>
  server.received
    .filter(({ type }) => type === 'message')
    .map(({ payload }) => (payload as { message: { text: string; localId: string } }).message);
const kept = (storage: Map<string, string>) =>
  [...storage.keys()].filter((key) => key.startsWith('unsent_message:')).length;
const written = (chatId: number) =>
  server.world
    .findChat(ANYA, { chatId, chatType: 'user' })!
    .messages.filter(({ from }) => from === ANYA)
    .map(({ text }) => text);

test('what was written without a connection waits in its chats after a restart, then goes in order', async () => {
  const first = await start();
  await first.dispatch(first.api.loadHistory(MAX, 'user'));
  // Without a connection `trySend` returns before its first attempt, so these stay in the outbox
  // with `attempts` at 0.
  first.close();
  // 4,000 letters, a space and 200 more are split at the space into two messages. With «Раз» and
  // «Николаю» that makes the four records awaited below.
  const long = `${'а'.repeat(4000)} ${'б'.repeat(200)}`;
  for (const text of ['Раз', long]) await first.send(text);
  await first.send('Николаю', NIKOLAI);
  const localIds = [...first.api.outbox.keys()];
  await vi.waitFor(() => expect(kept(first.storage)).toBe(4));

  const second = await start(first.storage, { isOnline: false });
  await second.send('Два');
  const parts = ['Раз', 'а'.repeat(4000), 'б'.repeat(200), 'Два'];
  expect(second.shown()).toEqual(parts.map((text) => [text, 'pending']));
  expect(second.shown(NIKOLAI).at(-1)).toEqual(['Николаю', 'pending']);

  const third = await start(second.storage);
  await vi.waitFor(() => expect(third.api.outbox.size).toBe(0));
  expect(written(MAX).slice(-4)).toEqual(parts);
  expect(third.shown()).toEqual(parts.map((text) => [text, 'sent']));
  // Two restarts must not change a `localId`, as the server knows a repeated message by it. «Два»
  // was written later and has a fifth one, hence `arrayContaining`.
  expect(sent().map(({ localId }) => localId)).toEqual(expect.arrayContaining(localIds));
  await vi.waitFor(() => expect(kept(third.storage)).toBe(0));
});

test.each([
  ['its copy had come', true],
  ['nothing had come back', false],
])('a message that the server took before the app ended shows once: %s', async (_, hasCopy) => {
  const first = await start();
  await first.dispatch(first.api.loadHistory(MAX, 'user'));
  const before = written(MAX).length;
  // The server takes the message, but its answer is lost, so the client doesn't know whether it
  // arrived.
  server.faults.dropAnswers('message', 1);
  if (!hasCopy) first.Messenger.socket!.off('message');
  // Not awaited, since it would settle only when the attempt has run out of time.
  void first.send('Дважды?');
  await vi.waitFor(() => expect(written(MAX)).toHaveLength(before + 1));
  if (hasCopy) await vi.waitFor(() => expect(first.shown().at(-1)).toEqual(['Дважды?', 'sent']));
  // Until the cache has been written.
  await vi.waitFor(() => {
    const tail = first.storage.get(`chatcache:1:${ANYA}:tail:user:${MAX}`);
    expect(!hasCopy || tail?.includes('Дважды?')).toBe(true);
  });
  first.close();

  const second = await start(first.storage, { isOnline: false });
  const times = () => second.shown().filter(([text]) => text === 'Дважды?');
  // The record is still kept in both cases. If the cached tail has the copy, the restored message
  // must not show up beside it.
  expect(times()).toEqual([['Дважды?', hasCopy ? 'sent' : 'pending']]);
  await second.connect();
  await vi.waitFor(() => expect(second.api.outbox.size).toBe(0));
  await second.dispatch(second.api.loadHistory(MAX, 'user'));
  expect(times()).toEqual([['Дважды?', 'sent']]);
  // The second run sends the text again, and the server must not count it as new.
  expect(written(MAX)).toHaveLength(before + 1);
  expect(new Set(sent().map(({ localId }) => localId)).size).toBe(1);
});

test('unsent messages are for their user only, and a logout removes them', async () => {
  const first = await start();
  first.close();
  await first.send('Тайна');
  await vi.waitFor(() => expect(kept(first.storage)).toBe(1));

  // A copy, so that nothing NIKOLAI's app does to its storage can touch the one that ANYA's second
  // start uses.
  const other = await start(new Map(first.storage), { user: NIKOLAI });
  expect(other.api.outbox.size).toBe(0);
  // Pending messages have negative ids. The chat may not be there at all, which gives undefined
  // and passes too.
  expect(
    other
      .state()
      .messages.byChat.get(`user:${MAX}`)
      ?.ids.some((id) => id < 0),
  ).toBeFalsy();

  const { storage } = first;
  const second = await start(storage);
  await second.dispatch(second.api.logout());
  // Checked without waiting: the records must be gone by the time the logout settles.
  expect(kept(storage)).toBe(0);
});

test('whose session had expired finds what was unsent after signing in again', async () => {
  const first = await start();
  first.close();
  await first.send('Ещё здесь');
  await vi.waitFor(() => expect(kept(first.storage)).toBe(1));
  // `exp` counts seconds from 1970, so this token ran out long ago.
  const claims = btoa(JSON.stringify({ user: ANYA, exp: 1 }));
  first.storage.set('secure:auth_jwt', `header.${claims}.signature`);

  const { api, dispatch, state } = await start(first.storage);
  // With no user `restoreOutbox` returns before it reads anything, and the record has to outlast
  // that.
  expect(state().auth.userId).toBeNull();
  await dispatch(api.applyToken(server.tokenFor(ANYA)));
  await vi.waitFor(() => expect(written(MAX).at(-1)).toBe('Ещё здесь'));
});

test.each([
  ['full', () => Promise.reject(new Error('full'))],
  ['stuck', () => new Promise<void>(() => {})],
])('a storage that is %s keeps no message from being sent', async (_, set) => {
  const app = await start();
  // One write fails at once, the other never settles, so sending may neither depend on the write
  // nor wait for it.
  vi.spyOn(app.api.cacheStorage, 'set').mockImplementation(set);
  const before = written(MAX).length;
  await app.send('Раз');
  await app.send('Два');
  expect(written(MAX).slice(before)).toEqual(['Раз', 'Два']);
});
