// @vitest-environment jsdom
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { createStore } from '@/store/store';

import { startServer, type LocalServer } from '../../../server/start';
import { messageEvents } from '../serverEvents';
import { messagesActions } from '../slice';
import type { ReactionKey } from './available';
import {
  getChatReactions,
  getChatReactionsMulti,
  getChatReactors,
  getMessageReactors,
  setChatReaction,
  setMessageReaction,
} from './requests';

/**
 * The tests share this store, the server and one message, and run in order: the lol left by the
 * first is still there in the second.
 */
const store = createStore();
let server: LocalServer;
let messageId: number;

// User 2 writes to user 1, who is signed in here, so the message belongs to the chat 'user:2'. It
// is put into the store by hand, because shown() looks for it there.
beforeAll(async () => {
  server = await startServer({ quiet: true });
  Object.assign(config, { socketUrl: server.url });
  await Messenger.authenticated(server.tokenFor(1));
  const message = server.say(2, { chatId: 1, chatType: 'user' }, 'Получилось!');
  messageId = message.id;
  const { date, from } = message;
  const received = { id: messageId, date, from };
  store.dispatch(messagesActions.received({ chatKey: 'user:2', message: received }));
});
// Looked at once, after the last test, so that a complaint from any of them fails the run.
afterAll(async () => {
  Messenger.logout();
  await server.close();
  expect(server.complaints).toEqual([]);
});

/**
 * Read anew at each call; comparing two results with toBe tells whether the message was replaced
 * at all, not just whether it looks the same.
 */
const shown = () => store.getState().messages.byChat.get('user:2')?.entities.get(messageId);
/**
 * With 'toggle' reactions add up, and the same key a second time takes its own back.
 */
const react = (key: ReactionKey) => store.dispatch(setMessageReaction(messageId, key, 'toggle'));

test('reactions on a message are the user’s own until taken back', async () => {
  await react('love');
  await react('lol');
  expect(shown()).toMatchObject({
    reactions: { love: 1, lol: 1 },
    userReactions: ['love', 'lol'],
    reactionsOrder: ['love', 'lol'],
  });
  // The latest reaction comes first, so lol stands before love.
  const page = await store.dispatch(getMessageReactors(messageId));
  expect(page?.items.map(({ userId, reaction }) => [userId, reaction])).toEqual([
    [1, 'lol'],
    [1, 'love'],
  ]);
  expect((await store.dispatch(getMessageReactors(messageId, 0, 50, 'lol')))?.items).toHaveLength(
    1,
  );

  await react('love');
  const before = shown();
  expect(before).toMatchObject({ reactions: { lol: 1 }, userReactions: ['lol'] });
  // The refused reaction must leave the very same object in the store.
  server.faults.refuseNext('setMessageReaction', ['FORBIDDEN']);
  await react('sad');
  expect(shown()).toBe(before);
});

test('the event of an own reaction changes nothing before the answer', async () => {
  const before = shown();
  // Not awaited on purpose: the request is noted before the thunk first waits, so the event below
  // arrives while the answer is still due.
  const answered = react('like');
  const counts = { reactions: { lol: 1, like: 1 }, reactionsOrder: ['lol', 'like'] };
  const event = { type: 'messageWasReacted', data: { messageId, ...counts } };
  messageEvents.messageWasReacted(event, store);
  expect(shown()).toBe(before);
  await answered;
  // The own reactions come from the answer, since the event carries only counts and their order.
  expect(shown()).toMatchObject({ ...counts, userReactions: ['lol', 'like'] });
});

test('a post has one reaction of each person, on its comment thread', async () => {
  // Any post of a channel that user 1 belongs to will do; its id serves as the chat id of its
  // comment thread.
  const post = [...server.world.messages.values()].find(
    ({ chat }) => chat.type === 'channel' && chat.members.has(1),
  )!.id;
  const thread = [post, 'external-resource'] as const;
  await store.dispatch(setChatReaction(...thread, 'love'));
  // Here the second reaction replaces the first, unlike the toggled ones on a message.
  const changed = await store.dispatch(setChatReaction(...thread, 'sad'));
  expect(changed?.userReactions).toEqual(['sad']);
  expect(await store.dispatch(getChatReactions(...thread))).toEqual(changed);
  const reactors = await store.dispatch(getChatReactors(...thread, 0, 50, 'sad'));
  expect(reactors?.items).toContainEqual(expect.objectContaining({ userId: 1 }));

  // Answers are matched to chats by position, so the unknown 999 in front checks that the post
  // still gets its own summary.
  const chats = [999, post].map((chatId) => ({ chatId, chatType: thread[1] }));
  const found = await store.dispatch(getChatReactionsMulti(chats));
  expect([...found!]).toEqual([[post, changed]]);

  expect((await store.dispatch(setChatReaction(...thread, null)))?.userReactions).toEqual([]);
  expect(await store.dispatch(getChatReactions(999, thread[1]))).toBeNull();
});

// Has to stay last: nothing connects again after it.
test('without a connection there is nothing to tell', async () => {
  Messenger.disconnect();
  expect(await store.dispatch(getMessageReactors(messageId))).toBeNull();
  expect(await store.dispatch(getChatReactions(5, 'external-resource'))).toBeNull();
  const list = [{ chatId: 5, chatType: 'external-resource' as const }];
  // Null rather than an empty map, which would mean that the server had nothing to tell.
  expect(await store.dispatch(getChatReactionsMulti(list))).toBeNull();
});
