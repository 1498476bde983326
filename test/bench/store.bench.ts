/*
 * Measures what many chats cost the store: the heap that 10,000 filled ones take, and the time one
 * new message needs among 10,000 beside 100. filledStore fills a fresh store with people, then the
 * chat list, then the histories, and receive returns a function that plays one incoming message as
 * four actions. The figures go to report, whose limits fail a test.
 */
import { chatsActions } from '@/chats/slice';
import { unreadActions } from '@/chats/unread/slice';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { usersActions } from '@/people/slice';
import { chatKey, type ChatKey } from '@/store/chatKey';
import { createStore } from '@/store/store';

import { microseconds, report } from './table';

const NOW = 1_800_000_000;

const message = (id: number, from: number): Message => ({
  id,
  from,
  date: NOW + id,
  order: NOW + id,
  text: `Встречаемся у входа в ${id % 24} часов, билеты у меня. Если что, звони.`,
  entities: [],
  unread: 1,
});

const filledStore = (chats: number, messagesEach: number) => {
  const store = createStore();
  const ids = Array.from({ length: chats }, (_, i) => i + 1);
  store.dispatch(usersActions.upsertMany(ids.map((id) => ({ id, name: `Собеседник ${id}` }))));
  store.dispatch(
    chatsActions.addTimeline({
      items: ids.map((id) => ({ id, type: 'user', order: NOW - id })),
      rooms: {},
    }),
  );
  for (const id of ids) {
    // Ids stay unique while a chat has at most 100 messages: chat 7 gets 700 to 704 with five.
    const messages = Array.from({ length: messagesEach }, (_, i) => message(id * 100 + i, id));
    store.dispatch(
      messagesActions.historyLoaded({ chatKey: chatKey(id, 'user'), messages, hasMore: true }),
    );
  }
  return store;
};

/** What the store does for one message that somebody sends: anywhere in the list, not at its top. */
const receive = (store: ReturnType<typeof createStore>, chats: number) => {
  let id = 100_000_000;
  return () => {
    // 7919 shares no factor with 100 or 10,000, so the senders jump about and still reach all
    // chats. Among 100 chats the first is 1, the next 20, then 39.
    const from = 1 + ((id * 7919) % chats);
    const key: ChatKey = chatKey(from, 'user');
    const received = message(++id, from);
    const { date, text } = received;
    const preview = { id, date, from, text };
    store.dispatch(usersActions.upsertMany([{ id: from, name: `Собеседник ${from}` }]));
    store.dispatch(messagesActions.received({ chatKey: key, message: received }));
    store.dispatch(chatsActions.bump({ chatId: from, chatType: 'user', order: date, preview }));
    store.dispatch(unreadActions.addMessage({ chatKey: key, messageId: id }));
  };
};

test('10,000 chats with 50,000 messages', () => {
  const heap = () => {
    global.gc?.();
    return process.memoryUsage().heapUsed / 2 ** 20;
  };
  const before = heap();
  const store = filledStore(10_000, 5);
  report('10,000 chats with 50,000 messages in the store', heap() - before, 'MB', 150);
  // Reading the store after the measurement also keeps it reachable, so the collection inside heap
  // cannot free it first.
  expect(store.getState().messages.byChat.size).toBe(10_000);
});

test('one new message', () => {
  const sizes = [100, 10_000];
  const [few, many] = microseconds(...sizes.map((chats) => receive(filledStore(chats, 5), chats)));
  report('one new message, 100 chats', few, 'µs');
  report('one new message, 10,000 chats', many, 'µs');
  report('10,000 chats compared with 100', many / few, 'times', 2);
});
