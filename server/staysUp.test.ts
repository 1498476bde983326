import { once } from 'node:events';
import { connect } from 'node:net';

import { startServer, type LocalServer } from './start';
import { TestClient } from './testClient';

let server: LocalServer;

beforeEach(async () => {
  server = await startServer({ quiet: true });
});

afterEach(() => server.close());

test('an acknowledgement that is no function counts as none', async () => {
  const client = new TestClient(server, server.tokenFor(1));
  client.socket.emit('message', { type: 'getDrafts' }, 'text');
  client.socket.emit('auth', null, { text: 5 });
  expect(await client.ask('getDrafts')).toEqual([]);
  client.close();
});

/** Asks for a WebSocket and is gone before the answer. */
const breakOff = async (path: string) => {
  const socket = connect(server.port, '127.0.0.1');
  const headers = [
    ...['Host: here', 'Connection: Upgrade', 'Upgrade: websocket', 'Sec-WebSocket-Version: 13'],
    `Sec-WebSocket-Key: ${btoa('a'.repeat(16))}`,
  ];
  const request = [`GET ${path} HTTP/1.1`, ...headers, '', ''].join('\r\n');
  socket.write(request, () => socket.resetAndDestroy());
  await once(socket, 'close');
};

test('a connection to the media server with a bad token may be reset at once', async () => {
  await Promise.all(Array.from({ length: 20 }, () => breakOff('/rtc/v1?access_token=none')));
  expect((await fetch(`${server.url}/sounds/notification.mp3`)).status).toBe(200);
});
