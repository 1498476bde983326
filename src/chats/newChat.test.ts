// @vitest-environment jsdom
import { createChannel } from '@/channels/requests';
import { loadTimeline } from '@/chats/timeline';
import { createRoom } from '@/people/groups/requests';

import type { Channel, Group } from '../../server/world/records';
import { signedIn } from '../../test/signedIn';

const [ANNA, MAXIM] = [1, 2];

let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(ANNA);
  await client.dispatch(loadTimeline());
});
afterAll(() => client.close());

/** In which Anna is, too. */
const addRoom = (owner: number, name: string, avatar = '') => {
  const { world } = client.server;
  const id = world.newId();
  const group: Group = { id, name, avatar, photos: [], owner, admins: new Set() };
  world.groups.set(id, group);
  world.addChat(owner, { chatId: id, chatType: 'group' }, [owner, ANNA]);
};
const addChannel = (owner: number, title: string, description = '') => {
  const { world } = client.server;
  const id = world.newId();
  const facts = { title, description, avatar: '', commentsAllowed: true, stickyPostId: null };
  const channel: Channel = { id, ...facts, roles: new Map([[owner, 'owner']]) };
  world.channels.set(id, channel);
  world.addChat(owner, { chatId: id, chatType: 'channel' }, [owner, ANNA]);
};

test.each([
  ['group', 'createRoom', addRoom, () => createRoom('Дача', [])],
  ['channel', 'createChannel', addChannel, () => createChannel('Дача')],
] as const)('a %s that never arrived isn’t taken for another', async (_, type, add, create) => {
  const { dispatch, loseAnswer, server } = client;
  add(MAXIM, 'Дача');
  add(ANNA, 'Дача', '/from/the/tablet.png');
  server.faults.answerNext(type, {});
  loseAnswer(type);
  expect(await dispatch(create())).toMatchObject({ ok: false, unheard: true });

  const newest = server.world.newId();
  loseAnswer(type);
  const made = await dispatch(create());
  expect(made.ok && made.id).toBeGreaterThan(newest);
});

test('a lost one is found, though the server tells of its photo and description in its own way', async () => {
  const { dispatch, loseAnswer, server } = client;
  const { groups, channels } = server.world;
  const [addGroup, add] = [groups.set.bind(groups), channels.set.bind(channels)];
  const avatar = 'https://other.host/photo.png';
  vi.spyOn(groups, 'set').mockImplementation((id, group) => addGroup(id, { ...group, avatar }));
  vi.spyOn(channels, 'set').mockImplementation((id, channel) =>
    add(id, { ...channel, description: 'Раз два' }),
  );
  loseAnswer('createRoom');
  expect(await dispatch(createRoom('Сад', [], '/photo.png'))).toMatchObject({ ok: true });
  loseAnswer('createChannel');
  expect(await dispatch(createChannel('Сад', 'Раз\nдва'))).toMatchObject({ ok: true });
});

test('a group is there unless the server says no, whatever else its answer leaves out', async () => {
  const { dispatch, server } = client;
  server.faults.answerNext('createRoom', { room: { id: 5 } });
  expect(await dispatch(createRoom('Поход', []))).toMatchObject({ ok: true, id: 5 });
  server.faults.answerNext('createRoom', { status: false, room: { id: 5 } });
  expect(await dispatch(createRoom('Поход', []))).toMatchObject({ ok: false, refused: true });
});

test('a group of which nobody tells the owner is not taken for the lost one', async () => {
  const { dispatch, loseAnswer, server } = client;
  const groups = { 5: { id: 5, name: 'Сплав' } };
  server.faults.answerNext('createRoom', {});
  server.faults.answerNext('getGroupsAndContacts', { items: [], groups });
  loseAnswer('createRoom');
  expect(await dispatch(createRoom('Сплав', []))).toMatchObject({ ok: false, unheard: true });
});
