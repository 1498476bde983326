// @vitest-environment jsdom
import { startServer, type LocalServer } from '../../server/start';
import { TestClient } from '../../server/testClient';
import { startClient } from '../../test/client';

/**
 * These are the ids behind the tokens and behind the chat key `user:2` that is checked below.
 */
const [ANNA, MAXIM] = [1, 2];
let server: LocalServer;

beforeAll(async () => {
  server = await startServer({ quiet: true });
});
afterAll(async () => {
  await server.close();
  expect(server.complaints).toEqual([]);
});

test('the chat list follows when the last message of a chat that nobody opened changes', async () => {
  const app = await startClient(server);
  const maxim = new TestClient(server, server.tokenFor(MAXIM));
  // Maxim writes to Anna's id, but in her app the chat is filed under his, which is why the
  // preview is looked up as `user:2`.
  const say = (text: string) => server.say(MAXIM, { chatId: ANNA, chatType: 'user' }, text).id;
  const expectPreview = (text: string) =>
    vi.waitFor(() => expect(app.state().chats.previews.get(`user:${MAXIM}`)?.text).toBe(text));

  // Sent before the app opens, so no event brings it; the deletion at the end has to make the list
  // return to it.
  say('Первое');
  await app.openAs(ANNA);
  const messageId = say('Второе');
  await expectPreview('Второе');
  await maxim.ask('messageEdit', { messageId, text: 'Второе, исправленное' });
  await expectPreview('Второе, исправленное');
  await maxim.ask('messageDelete', { messageId });
  await expectPreview('Первое');

  app.close();
  maxim.close();
});
