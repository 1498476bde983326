// @vitest-environment jsdom
import { loadChat, setSticky } from './requests';
import { chatsActions } from './slice';
import { signedIn } from '../../test/signedIn';

let client: Awaited<ReturnType<typeof signedIn>>;
beforeAll(async () => {
  client = await signedIn(1);
});
afterAll(() => client.close());

const CHAT = [2, 'user'] as const;

const pinned = () => client.state().chats.sticky['user:2'] ?? [];

const pin = (...ids: number[]) =>
  client.dispatch(chatsActions.setSticky({ chatKey: 'user:2', stickyMessageIds: ids }));

test('a pinned message is there for whoever loads the chat', async () => {
  const { dispatch, server } = client;
  const { id } = server.say(2, { chatId: 1, chatType: 'user' }, 'Ужин в семь');
  expect(await dispatch(setSticky(...CHAT, id, true))).toBe(true);
  pin();
  await dispatch(loadChat(...CHAT));
  expect(pinned()).toContain(id);

  expect(await dispatch(setSticky(...CHAT, id, false))).toBe(true);
  await dispatch(loadChat(...CHAT));
  expect(pinned()).not.toContain(id);

  pin(7);
  for (const reply of [{ data: { stickyMessageIds: [8] } }, { status: true, data: null }]) {
    server.faults.answerNext('getChat', reply);
    await dispatch(loadChat(...CHAT));
  }
  expect(pinned()).toEqual([7]);
});

test('a pin whose answer got lost stays', async () => {
  const { dispatch, loseAnswer, server } = client;
  const { id } = server.say(2, { chatId: 1, chatType: 'user' }, 'Ключ под ковриком');
  loseAnswer('updateChat');
  expect(await dispatch(setSticky(...CHAT, id, true))).toBe(false);
  await vi.waitFor(() => expect(pinned()).toContain(id));
});

test.each([
  ['a new pin', 9, true, [1, 2, 3, 9], [1, 2, 3, 4]],
  ['a pin that was there', 2, true, [1, 2, 3], [1, 2, 3, 4]],
  ['an unpinning', 2, false, [1, 3], [1, 2, 3, 4]],
])('%s that fails is taken back, and only that', async (_, id, isPin, meanwhile, after) => {
  const { dispatch, server } = client;
  pin(1, 2, 3);
  // Only a plain yes is one.
  server.faults.answerNext('updateChat', {});
  const changing = dispatch(setSticky(...CHAT, id, isPin));
  expect(pinned()).toEqual(meanwhile);
  pin(...pinned(), 4);
  expect(await changing).toBe(false);
  expect(pinned()).toEqual(after);
});
