import { serveTests } from './testServer';

const [ANNA, ILYA, VERA] = [1, 2, 3];
const ANNAS_GROUP = 50;
const SHARED = 51;
const ANNAS_CHANNEL = 90;

const held = serveTests({
  people: [
    { id: ANNA, phone: '+70000000001', name: 'Анна', handle: 'annushka', seenMinutesAgo: 5 },
    { id: ILYA, phone: '+70000000002', name: 'Илья', seenMinutesAgo: 5 },
    { id: VERA, phone: '+70000000003', name: 'Вера', seenMinutesAgo: 5 },
  ],
  groups: [
    { id: ANNAS_GROUP, name: 'Одна', owner: ANNA, members: [] },
    { id: SHARED, name: 'Дача', owner: ANNA, members: [ILYA, VERA] },
  ],
  channels: [
    { id: ANNAS_CHANNEL, title: 'Двор', description: '', owner: ANNA, subscribers: [ILYA] },
    { id: 91, title: 'Сад', description: '', owner: ANNA, admins: [VERA], subscribers: [ILYA] },
  ],
  bots: [],
  conversations: [],
});

interface Session {
  uuid: string;
  current: boolean;
  ip: string;
}

test('a session that another device ends is over at once, and stays so for a device that was away', async () => {
  const [phone, tablet, away] = [
    await held.connect(ANNA),
    await held.connect(ANNA),
    await held.connect(ANNA),
  ];
  const sessions = await phone.ask<Session[]>('getSessions');
  expect(sessions.map(({ current }) => current)).toEqual([true, false, false]);
  expect(sessions[0].ip).toBe('127.0.0.1');

  away.close();
  expect(await phone.ask('revokeSession', { uuid: sessions[1].uuid })).toBe('ok');
  expect((await tablet.next('sessionRevoked')).data).toEqual({ uuid: sessions[1].uuid });
  expect(await phone.ask('revokeSession', { uuid: sessions[1].uuid })).toMatchObject({
    errors: ['NOT_FOUND'],
  });
  expect(await phone.ask('revokeOtherSessions')).toBe('ok');
  away.socket.connect();
  expect((await away.next('sessionRevoked')).data).toEqual({ uuid: sessions[2].uuid });
  expect(await away.ask('getSessions')).toMatchObject({ errors: ['UNAUTHORIZED'] });
  expect(await phone.ask('getSessions')).toMatchObject([{ current: true }]);
});

test('a deleted account leaves others their chats, and its groups and channels to those who run them', async () => {
  const { server } = held;
  server.say(ANNA, { chatId: ILYA, chatType: 'user' }, 'Привет');
  const [anna, tablet, ilya] = [
    await held.connect(ANNA),
    await held.connect(ANNA),
    await held.connect(ILYA),
  ];
  expect(await anna.ask('deleteAccount')).toEqual({ status: true, deleted: true });
  await anna.next('sessionRevoked');
  await tablet.next('sessionRevoked');

  await ilya.next('changeUserProfileHappened');
  expect(await ilya.ask('getUser', { userId: ANNA })).toMatchObject({
    name: 'Удалённый аккаунт',
    handle: null,
  });
  const chat = { chatId: ANNA, chatType: 'user' };
  expect(server.world.findChat(ILYA, { chatId: ANNA, chatType: 'user' })?.messages).toHaveLength(1);
  expect(await ilya.ask('getChatMemberStatus', chat)).toMatchObject({ canSendMessages: false });
  expect(await ilya.ask('getContacts', { offset: 0, limit: 200 })).toEqual([]);

  const { groups, channels, people } = server.world;
  expect([...groups.values()].map(({ id, owner }) => [id, owner])).toEqual([[SHARED, ILYA]]);
  expect([...channels.values()].map(({ id, roles }) => [id, [...roles]])).toEqual([
    [91, [[VERA, 'owner']]],
  ]);
  expect(server.world.personByPhone('+70000000001')).toBeUndefined();
  expect(people.size).toBe(3);
});
