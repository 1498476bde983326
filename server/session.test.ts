import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { startServer, type LocalServer, type ServerOptions } from './start';
import { TestClient } from './testClient';

let server: LocalServer;
const clients: TestClient[] = [];

const start = async (options: ServerOptions = {}) => {
  server = await startServer({ quiet: true, ...options });
};

const connect = (token?: string, uuid?: string) => {
  const client = new TestClient(server, token, uuid);
  clients.push(client);
  return client;
};

afterEach(async () => {
  for (const client of clients.splice(0)) client.close();
  await server.close();
});

const ANNA = '+70000000001';

test('a code signs in who is known and asks the others for a name', async () => {
  await start();
  const client = connect();
  const confirm = (phone: string, code: string) =>
    client.askSignIn('ackPhone2', { data: { phone, code, mode: 'SMS' } });
  const wrongCode = { errors: [{ key: 'code', message: 'error_doesnt_match' }] };

  expect(await confirm(ANNA, '1111')).toMatchObject(wrongCode);
  await client.askSignIn('checkPhone4', { data: { phone: ANNA, extended: true } });
  expect(await confirm(ANNA, '2222')).toMatchObject(wrongCode);
  const { jwt } = await confirm(ANNA, '1111');
  expect((await connect(jwt as string).next('start')).data).toMatchObject({ userId: 1 });

  const phone = '+70551234567';
  await client.askSignIn('checkPhone4', { data: { phone, extended: true } });
  expect(await confirm(phone, '1111')).toMatchObject({
    errors: [{ key: 'phone', message: 'error_doesnt_match' }],
  });
  const account = { phone, code: '1111', name: 'Олег', mode: 'SMS' };
  const opened = await client.askSignIn('registerByPhone', { data: account });
  const oleg = connect(opened.jwt as string);
  const { userId } = (await oleg.next<{ userId: number }>('start')).data;
  expect(await oleg.ask('getUser', { userId })).toMatchObject({ name: 'Олег' });
  expect(await oleg.ask('getOnboardingState')).toMatchObject({ needsOnboarding: true });
});

test('a forged, an old and a foreign token end the session instead of leaving it hanging', async () => {
  await start({ tokenLifeSeconds: -1 });
  const old = server.tokenFor(1);
  await server.close();
  await start();
  const [head, , signature] = server.tokenFor(1).split('.');
  const claims = Buffer.from('{"user":2,"role":"admin","exp":9999999999}').toString('base64url');

  for (const token of [old, `${head}.${claims}.${signature}`, `${head}.${claims}.`, 'nonsense']) {
    const client = connect(token, 'this-device');
    expect((await client.next('sessionRevoked')).data).toEqual({ uuid: 'this-device' });
    expect(await client.ask('getUnread')).toMatchObject({ status: false });
    expect(client.events).toEqual([]);
  }
});

test('a token is renewed before it ends', async () => {
  await start({ tokenLifeSeconds: 2 });
  const client = connect(server.tokenFor(1));
  const { token } = await client.next('extendToken');
  client.socket.emit('auth', { type: 'setToken', data: { token } });
  expect((await connect(token as string).next('start')).data).toMatchObject({ userId: 1 });
  expect(server.complaints).toEqual([]);
});

test('a restart keeps people signed in, new accounts too', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'server-'));
  const stateFile = join(folder, 'state', 'server.json');
  await start({ stateFile });
  const client = connect();
  const phone = '+70551234567';
  await client.askSignIn('checkPhoneByCall4', { data: { phone, extended: true } });
  const account = { phone, code: '1111', name: 'Олег', mode: 'CALL' };
  const { jwt } = await client.askSignIn('registerByPhone', { data: account });
  await server.close();

  await start({ stateFile });
  const { userId } = (await connect(jwt as string).next<{ userId: number }>('start')).data;
  expect(server.world.people.get(userId)).toMatchObject({ phone, name: 'Олег' });
  rmSync(folder, { recursive: true });
});

test('by invitation only, a key lets in one person once', async () => {
  await start({ invitations: 'entry' });
  const guests = await Promise.all(
    ['+70551234567', '+70551234568'].map(async (phone) => {
      const client = connect();
      await client.askSignIn('checkPhone4', { data: { phone, extended: true } });
      const data = { phone, code: '1111', name: 'Гость', mode: 'SMS' };
      const { jwt } = await client.askSignIn('registerByPhone', { data });
      return { client, token: jwt as string };
    }),
  );
  const [first, second] = guests;
  await connect(first.token).next('entryDenied');
  expect(await first.client.askSignIn('getInviteConfig', { token: first.token })).toMatchObject({
    needsKey: true,
  });

  const redeem = ({ client, token }: typeof first, inviteKey: string) =>
    client.askSignIn('redeemInviteKey', { token, inviteKey });
  expect(await redeem(first, 'zzzz-zzzz')).toMatchObject({ error: 'INVITE_INVALID' });
  expect(await redeem(first, 'aaaa-2222')).toEqual({ status: true, approved: true });
  expect(await redeem(second, 'AAAA2222')).toMatchObject({ error: 'INVITE_USED' });
  await connect(first.token).next('start');
});

test('an unconfirmed phone is not served until it is confirmed', async () => {
  await start();
  const command = (body: object) =>
    fetch(`${server.url}/dev/faults`, { method: 'POST', body: JSON.stringify(body) });
  const client = connect(server.tokenFor(1));
  await client.next('start');

  await command({ do: 'account', user: 1, phoneConfirmed: false });
  await client.next('phoneRequired');
  expect(await client.ask('getChats', { chats: [] })).toEqual({
    status: false,
    errors: ['PHONE_NUMBER_NOT_VERIFIED'],
  });
  await command({ do: 'account', user: 1, phoneConfirmed: true });
  await command({ do: 'cut' });
  await client.next('start');
  expect(server.complaints).toEqual([]);
});

test.each([
  ['getHistory', {}, 'getHistory: type is not a known request'],
  ['readChat', { chatId: '5', chatType: 'user' }, 'readChat: chatId is a text, not an id'],
  ['readChat', { chatId: 5 }, 'readChat: chatType is missing, not user or group or'],
  ['getDrafts', { limit: 5 }, 'getDrafts: limit is not a known field'],
  [
    'sync',
    { chats: [{ chatId: 2, chatType: 'user', sinceOrder: 0 }], limit: 100 },
    'sync: chats[0].sinceOrder is 0, not a number above 0',
  ],
  [
    'message',
    { message: { to: 2, toRoom: 3, text: '1', localId: crypto.randomUUID() } },
    'message: message.to has 2 addressees, not one',
  ],
])('a malformed %s is refused and names its field', async (type, fields, complaint) => {
  await start();
  const client = connect(server.tokenFor(1));
  expect(await client.ask(type, fields)).toMatchObject({ status: false });
  expect(server.complaints).toEqual([expect.stringContaining(complaint)]);
});

test('a request that goes with an acknowledgement, or without one, has to come so', async () => {
  await start();
  const client = connect(server.tokenFor(1));
  const readChat = { type: 'readChat', chatId: 5, chatType: 'user' };
  client.socket.emit('message', readChat, () => expect.unreachable());
  client.tell('getDrafts');
  expect(await client.ask('getDrafts')).toEqual([]);
  expect(server.complaints).toEqual([
    'readChat: is never acknowledged',
    'getDrafts: asks for no acknowledgement',
  ]);
});
