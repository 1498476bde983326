/*
 * Checks against a running local server that a registered device gets a push for a message that
 * comes after it has disconnected. The test listens to the pushes for one device token while a
 * client plays the phone. The server is started once for the file, and its list of complaints must
 * be empty at the end.
 */
import { startServer, type LocalServer } from './start';
import { TestClient } from './testClient';

const [ANNA, MAXIM] = [1, 2];
const withMaxim = { chatId: MAXIM, chatType: 'user' } as const;
const UUID = 'annas-phone';

let server: LocalServer;
beforeAll(async () => void (server = await startServer({ quiet: true })));
afterAll(async () => {
  // Closed before the check, so that complaints made while closing count too.
  await server.close();
  expect(server.complaints).toEqual([]);
});

const register = (deviceToken: string) => {
  const now = new Date().toISOString();
  const body = {
    ...{ appId: UUID, deviceToken, userId: ANNA, createAt: now, updateAt: now, appName: 'app' },
    ...{ deviceType: 'android', appVersion: '1.0.0', timezone: 3 },
  };
  const headers = { 'Content-Type': 'application/json' };
  const url = `${server.url}/api/push/register`;
  return fetch(url, { method: 'POST', headers, body: JSON.stringify(body) });
};

test('a registered device hears of new messages while it is away', async () => {
  // Opened before the device registers, so the listener is in place before any push can be sent.
  const stream = await fetch(`${server.url}/dev/pushes/token-1`);
  const reader = stream.body!.pipeThrough(new TextDecoderStream()).getReader();
  const phone = new TestClient(server, server.tokenFor(ANNA), UUID);
  await register('token-1');
  await phone.ask('addPushReceiver', { userId: ANNA });
  const chat = { chatId: ANNA, chatType: 'user' } as const;

  server.say(MAXIM, chat, 'На связи');
  // This message reaches the phone over its socket. A push for it would be read first below and
  // fail the comparison.
  await phone.next('message');
  // The listener is set before closing, so the event cannot slip by unheard.
  const left = new Promise((resolve) => phone.socket.once('disconnect', resolve));
  phone.close();
  await left;
  // The server may notice the closed socket later than the client does. Without this wait the next
  // messages could still find Anna online.
  await vi.waitFor(() => expect(server.world.people.get(ANNA)?.online).toBe(false));
  // One's own message must not cause a push: the first thing read has to be the message after it.
  server.say(ANNA, withMaxim, 'Своё');
  const { id } = server.say(MAXIM, chat, 'Ты & я');

  const { value = '' } = await reader.read();
  expect(JSON.parse(value.replace('data: ', ''))).toEqual({
    notification: { title: expect.stringContaining('Максим'), body: 'Ты & я' },
    data: { id: String(MAXIM), type: 'user', messageId: String(id) },
  });
  await reader.cancel();
});
