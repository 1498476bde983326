import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { request } from 'node:http';
import { connect } from 'node:net';

import { Intake } from './rooms/media/intake';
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

test('a signal that can’t be passed on holds up nothing that comes after it', async () => {
  const [anya, maxim] = [1, 2].map((user) => new TestClient(server, server.tokenFor(user)));
  await Promise.all([anya.next('start'), maxim.next('start')]);
  const call = { chatId: 2, chatType: 'user', media: 'audio', clientCallId: randomUUID() };
  const { callId } = await anya.ask('callStart', call);
  await maxim.ask('callAccept', { callId });

  // Too deep for a client to write it in its own way.
  const deep = '['.repeat(50_000) + ']'.repeat(50_000);
  const signal = `{"type":"callP2pSignal","callId":"${callId as string}","payload":{"x":${deep}}}`;
  anya.socket.io.engine.write(`2/messenger,["message",${signal}]`);
  anya.tell('callP2pSignal', { callId, payload: { x: 1 } });
  expect((await maxim.next('callP2pSignal')).data).toMatchObject({ payload: { x: 1 } });
  anya.close();
  maxim.close();
});

test('a body that is too long is refused, not left without an answer', async () => {
  const body = JSON.stringify({ do: 'x'.repeat(2 ** 21) });
  const { status } = await fetch(`${server.url}/dev/faults`, { method: 'POST', body });
  expect(status).toBe(400);
});

test('only its own machine makes it misbehave', async () => {
  const ask = (localAddress: string) =>
    new Promise((resolve) => {
      const path = '/dev/faults';
      request(
        { host: '127.0.0.1', port: server.port, localAddress, path, method: 'POST' },
        (response) => resolve(response.resume().statusCode),
      ).end('{"do":"clear"}');
    });
  expect([await ask('127.0.0.1'), await ask('127.0.0.2')]).toEqual([204, 403]);
});

test.each([
  ['without the extension that it announces', '900000000000000000000000'],
  ['without the loss report that it announces', '81cd000100000000'],
])('a media packet %s is passed over', (_, hex) => {
  const intake = new Intake({ publications: new Map(), subscriptions: new Map(), send() {} });
  expect(() => intake.receive(Buffer.from(hex, 'hex'))).not.toThrow();
});
