// @vitest-environment jsdom
import type { LocalServer } from '../../server/start';
import { TestClient } from '../../server/testClient';
import { startClient } from '../../test/client';
import { withFreshServer } from '../../test/freshServer';

const [ANNA, ILYA] = [1, 2];
const KEY = `user:${ILYA}` as const;

let server: LocalServer;
const apps = withFreshServer((fresh) => {
  // The helpers below read this variable when they run, so they reach the server of the current
  // test.
  server = fresh;
});

/**
 * Given a copy of another phone's storage, it acts as the same device after a new start of the
 * app.
 */
const startPhone = async (storage?: Map<string, string>) => {
  // The modules are imported inside the function, so that `startClient` decides when they load.
  const load = async () => ({
    ...(await import('./deletion')),
    ...(await import('./requests')),
    ...(await import('@/lib/keepTrying')),
    ...(await import('@/session/connect')),
    ...(await import('@/session/logout')),
  });
  const app = await startClient(server, load, storage);
  apps.push(app);
  const { api, dispatch, state } = app;
  // Repeated tries have to follow each other within milliseconds to fit into the time that
  // `waitFor` allows.
  Object.assign(api.pauses, { firstMs: 5, longestMs: 50 });
  return {
    ...app,
    // Only the last two rows, as the chat may hold older messages that these tests don't care
    // about.
    texts: () => {
      const chat = state().messages.byChat.get(KEY);
      return (chat?.ids ?? []).slice(-2).map((id) => chat?.entities.get(id)?.text);
    },
    preview: () => state().chats.previews.get(KEY)?.text,
    notice: () => state().inAppNotify.current?.fromName,
    connect: () => dispatch(api.connectAuthenticated(server.tokenFor(ANNA))),
  };
};

type Phone = Awaited<ReturnType<typeof startPhone>>;

/** Anna's chat with Ilya ends with "Раз", "Ой". */
const openChat = async () => {
  // The first message is there to become the last one, in the chat and in the preview, once the
  // second is deleted.
  const chat = { chatId: ILYA, chatType: 'user' } as const;
  server.say(ANNA, chat, 'Раз');
  const { id } = server.say(ANNA, chat, 'Ой');
  const phone = await startPhone();
  await phone.openAs(ANNA);
  await phone.dispatch(phone.api.loadHistory(ILYA, 'user'));
  expect(phone.texts()).toEqual(['Раз', 'Ой']);
  // `isThere` asks the server's own data, which tells a message that is merely hidden on the phone
  // from one that is really deleted.
  return { phone, id, isThere: () => server.world.messages.has(id) };
};

test('what is deleted without a connection goes at once, and from the server with the next one', async () => {
  const { phone, id, isThere } = await openChat();
  phone.Messenger.disconnect();
  // `true` comes while the server still has the message: without a connection the deletion counts
  // as accepted and is kept for later.
  expect(await phone.dispatch(phone.api.deleteMessage(id))).toBe(true);
  expect([phone.texts().at(-1), phone.preview()]).toEqual(['Раз', 'Раз']);
  expect(isThere()).toBe(true);
  await phone.connect();
  await vi.waitFor(() => expect(isThere()).toBe(false));
  // The chat list has to be loaded again before the last check, or the preview would only show
  // what the phone knew before.
  await vi.waitFor(() => expect(phone.state().chats.loaded).toBe(true));
  expect([phone.texts().at(-1), phone.preview(), phone.notice()]).toEqual([
    'Раз',
    'Раз',
    undefined,
  ]);
});

test('it goes with the next start, too, but not with the next user’s', async () => {
  const { phone, id, isThere } = await openChat();
  phone.Messenger.disconnect();
  // Not awaited, because the next line waits for what matters here: the storage may be copied only
  // after the deletion has been written to it.
  void phone.dispatch(phone.api.deleteMessage(id));
  await vi.waitFor(() => expect([...phone.storage.keys()].join()).toContain('doomed_message'));

  // The copy gives each phone a storage of its own. The first one keeps its entry when the second
  // has finished the deletion, so the logout below still has something to remove.
  const next = await startPhone(new Map(phone.storage));
  await next.openAs(ANNA);
  await vi.waitFor(() => expect(isThere()).toBe(false));
  await vi.waitFor(() => expect([...next.storage.keys()].join()).not.toContain('doomed_message'));

  await phone.dispatch(phone.api.logout());
  expect([...phone.storage.keys()].join()).not.toContain('doomed_message');
});

test('when the server refuses, the message is there again, and the user hears why', async () => {
  const { phone, id } = await openChat();
  phone.Messenger.disconnect();
  await phone.dispatch(phone.api.deleteMessage(id));
  // Set before connecting, since the kept deletion goes out with the new connection.
  server.faults.refuseNext('messageDelete', ['FORBIDDEN']);
  await phone.connect();
  await vi.waitFor(() => expect(phone.notice()).toBe('Не удалось удалить сообщение'));
  expect([phone.texts(), phone.preview()]).toEqual([['Раз', 'Ой'], 'Ой']);
});

test('the user hears of a refusal after a new start, too', async () => {
  const { phone, id } = await openChat();
  phone.Messenger.disconnect();
  await phone.dispatch(phone.api.deleteMessage(id));
  server.faults.refuseNext('messageDelete', ['FORBIDDEN']);
  // The second start knows of the deletion from the storage alone, and must still bring the
  // message back and report the refusal.
  const next = await startPhone(new Map(phone.storage));
  await next.openAs(ANNA);
  await vi.waitFor(() => expect(next.notice()).toBe('Не удалось удалить сообщение'));
  expect(next.texts()).toEqual(['Раз', 'Ой']);
});

test('a slow refusal is no deletion', async () => {
  const { phone, id } = await openChat();
  server.faults.refuseNext('messageDelete', ['FORBIDDEN']);
  // No history can arrive until the release below, so the call has to answer `false` without
  // waiting for one.
  server.faults.holdAnswers('getChatHistory');
  expect(await phone.dispatch(phone.api.deleteMessage(id))).toBe(false);
  server.faults.releaseAnswers('getChatHistory');
  await vi.waitFor(() => expect(phone.notice()).toBe('Не удалось удалить сообщение'));
  expect(phone.texts()).toEqual(['Раз', 'Ой']);
});

test('while the server can’t delete it yet, no page brings it back', async () => {
  const { phone, id, isThere } = await openChat();
  phone.Messenger.disconnect();
  await phone.dispatch(phone.api.deleteMessage(id));
  // With pauses of 5 to 50 ms between tries, a thousand refusals last until `clear` is called.
  // They are marked retryable, so the phone keeps the deletion and doesn't put the message back.
  for (let times = 0; times < 1000; times++) {
    server.faults.refuseNext('messageDelete', ['BUSY'], { retryable: true });
  }
  await phone.connect();
  await vi.waitFor(() => expect(phone.state().chats.loaded).toBe(true));
  // The server still has the message while this page is asked for, so it is the phone that must
  // keep it out of sight.
  await phone.dispatch(phone.api.loadHistory(ILYA, 'user'));
  await vi.waitFor(() => expect(phone.preview()).toBe('Раз'));
  expect([phone.texts().at(-1), isThere()]).toEqual(['Раз', true]);
  server.faults.clear();
  await vi.waitFor(() => expect(isThere()).toBe(false));
});

test.each<[string, (phone: Phone, id: number) => Promise<unknown>]>([
  [
    'another device was first',
    async ({ Messenger }, id) => {
      // Nothing reaches the phone any more.
      Messenger.socket?.io.engine.transport.off('packet');
      // A second client of the same user deletes the message, and the phone, which hears nothing,
      // still asks for a deletion of its own.
      const tablet = new TestClient(server, server.tokenFor(ANNA));
      // The tablet must have had its "start" before it asks for anything.
      await tablet.next('start');
      await tablet.ask('messageDelete', { messageId: id });
      tablet.close();
    },
  ],
  ['the answer gets lost', async () => server.faults.dropAnswers('messageDelete', 1)],
])('nobody reads of a refusal when %s', async (_, prepare) => {
  const { phone, id } = await openChat();
  await prepare(phone, id);
  await phone.dispatch(phone.api.deleteMessage(id));
  expect(phone.texts().at(-1)).toBe('Раз');
  // In both cases the message is already gone from the server when the phone connects again, and
  // that must count as success.
  await phone.connect();
  const isKept = () => [...phone.storage.keys()].join().includes('doomed_message');
  // The entry disappears when the phone is done with the deletion. Checked any earlier, a missing
  // notice would prove nothing, as it might still come.
  await vi.waitFor(() => expect(isKept()).toBe(false));
  expect([phone.texts().at(-1), phone.notice()]).toEqual(['Раз', undefined]);
});
