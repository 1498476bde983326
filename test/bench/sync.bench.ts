// What the user waits for when the app opens, and what the server's events cost while it is open.
import { performance } from 'node:perf_hooks';

import { selectChatList } from '@/chats/selectors/chatList';
import { chatsActions } from '@/chats/slice';
import { unreadActions } from '@/chats/unread/slice';
import { isEqual } from '@/lib/isEqual';
import { Messenger } from '@/lib/messenger';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { usersActions } from '@/people/slice';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';
import { buildSnapshot } from '@/sync/cache/snapshot';
import { hydrateFromCache } from '@/sync/persistCache';
import { attachSocketBridge } from '@/sync/socketBridge';

import { microseconds, report } from './table';

/**
 * vi.mock is moved above the imports, so its factory can use only what vi.hoisted has made before
 * them.
 */
const disk = vi.hoisted(() => new Map<string, string>());
vi.mock('@/platform/storage/keyValueStore', () => ({
  keyValueStore: {
    get: async (key: string) => disk.get(key) ?? null,
    // Writes go nowhere, so what fillDisk has put there stays the same for all runs.
    set: async () => {},
    remove: async () => {},
    keys: async () => [],
  },
}));

const ANNA = 1;
const CHATS = 30;
const MESSAGES = 50;
const NOW = Math.floor(Date.now() / 1000);
const chatIds = Array.from({ length: CHATS }, (_, i) => 100 + i);

/**
 * History ids run from 5000 to 6499, which puts their dates about a day before NOW. Ids that
 * divide by five carry two likes, the others an empty set of reactions.
 */
const message = (id: number, from: number): Message => ({
  id,
  from,
  date: NOW - 100_000 + id,
  order: NOW - 100_000 + id,
  text: `Встречаемся у входа в ${id % 24} часов, билеты у меня. Если что, звони.`,
  reactions: id % 5 ? {} : { like: 2 },
  unread: 0,
});

/** Groups with ten members each, as they are the costliest. */
const filledStore = () => {
  const store = createStore();
  const { dispatch } = store;
  dispatch(authActions.tokenReceived({ jwt: '', userId: ANNA }));
  const people = Array.from({ length: 300 }, (_, i) => ({ id: 1000 + i, name: `Собеседник ${i}` }));
  dispatch(usersActions.upsertMany(people));
  const rooms = chatIds.map((id) => [
    id,
    { id, name: `Группа ${id}`, message: message(id * MESSAGES, 1000) },
  ]);
  dispatch(
    chatsActions.addTimeline({
      items: chatIds.map((id) => ({ id, type: 'group', order: NOW - id })),
      rooms: Object.fromEntries(rooms),
    }),
  );
  for (const id of chatIds) {
    // Group 103 is written by people 1030 to 1039, five messages each. With 30 groups that uses up
    // the 300 people without sharing one between groups.
    const messages = Array.from({ length: MESSAGES }, (_, i) =>
      message(id * MESSAGES + i, 1000 + (id - 100) * 10 + (i % 10)),
    );
    dispatch(messagesActions.historyLoaded({ chatKey: `group:${id}`, messages, hasMore: true }));
    dispatch(unreadActions.addMessage({ chatKey: `group:${id}`, messageId: id * MESSAGES }));
  }
  return store;
};

/**
 * Builds the cache from a filled store instead of a fixture, so it has the shape that
 * buildSnapshot gives it. The keys have to be those that hydrateFromCache asks for, and with the
 * same user id, or the runs would find nothing.
 */
const fillDisk = () => {
  const { index, tails } = buildSnapshot(filledStore().getState(), Date.now())!;
  disk.set(`chatcache:1:${ANNA}:index`, JSON.stringify(index));
  for (const [key, tail] of Object.entries(tails)) {
    disk.set(`chatcache:1:${ANNA}:tail:${key}`, JSON.stringify(tail));
  }
};

test('30 chats of 50 messages from the cache', async () => {
  fillDisk();
  const times = { list: Infinity, messages: Infinity };
  for (let run = 0; run < 30; run++) {
    const store = createStore();
    const startedAt = performance.now();
    // The listener runs after each dispatch and waits for the first state whose list is loaded. It
    // unsubscribes at once, so later dispatches don't measure again. The time includes selecting
    // the list, as showing it would need that too.
    const stop = store.subscribe(() => {
      if (!store.getState().chats.loaded) return;
      stop();
      expect(selectChatList(store.getState())).toHaveLength(CHATS);
      times.list = Math.min(times.list, performance.now() - startedAt);
    });
    // Each run has a new store, so nothing loaded before makes it quicker, and the best of the 30
    // counts. This second figure includes the first, as both start from the same moment.
    await hydrateFromCache(store.dispatch, ANNA);
    times.messages = Math.min(times.messages, performance.now() - startedAt);
    expect(store.getState().messages.byChat.size).toBe(CHATS);
  }
  report('from the start to 30 chats from the cache', times.list, 'ms', 10);
  report('and to 50 messages in each of them', times.messages, 'ms', 50);
});

test('looking for what the cache lacks', () => {
  const store = filledStore();
  // Both snapshots get 0 as their time, so the clock can't make them differ. The first function
  // builds a second snapshot and compares it, the second only writes the JSON of the one at hand.
  const written = buildSnapshot(store.getState(), 0)!;
  const [search, json] = microseconds(
    () => isEqual(written, buildSnapshot(store.getState(), 0)),
    () => JSON.stringify(written),
  );
  report('cache: finding that nothing has changed', search, 'µs', 1000);
  report('cache: the JSON that this saves', json, 'µs');
});

test('1,000 events from the server', () => {
  const store = filledStore();
  attachSocketBridge(store);
  // The events go straight to the functions that listen for messages, with no socket in between.
  // The bridge has to be attached before this copy is taken.
  const listeners = [...Messenger.listeners.get('message')!];
  let id = 10_000_000;
  // Of ten events in a row the first seven are messages, then come one typing, one online and one
  // readmark. The readmark names the fourth and fifth of those seven, as id is by then that of the
  // seventh. Since id goes on rising from batch to batch, no message comes twice.
  const events = () =>
    Array.from({ length: 1000 }, (_, i) => {
      const chatId = chatIds[i % CHATS];
      const from = 1000 + (chatId - 100) * 10;
      const chat = { chatId, chatType: 'group' };
      if (i % 10 === 7) return { type: 'typing', userId: from, ...chat };
      if (i % 10 === 8) return { type: 'online', data: { userId: from, status: i % 20 ? 1 : 0 } };
      if (i % 10 === 9) return { type: 'readmark', data: [id - 3, id - 2] };
      const users = { [from]: { id: from, name: `Собеседник ${from - 1000}` } };
      return { type: 'message', data: { ...chat, message: message(++id, from), users } };
    });
  let best = Infinity;
  for (let run = 0; run < 10; run++) {
    // The batch is made before the clock starts, so only the work of the listeners is timed.
    const batch = events();
    const startedAt = performance.now();
    for (const event of batch) for (const take of listeners) take(event);
    best = Math.min(best, performance.now() - startedAt);
  }
  // Group 100 gets the events 0, 30 and so on to 990, all of them messages: 34 in a batch and 340
  // in ten, on top of its 50. A listener that dropped them would look fast, and this catches it.
  expect(store.getState().messages.byChat.get('group:100')!.ids.length).toBeGreaterThan(250);
  report('1,000 events, 700 of them messages', best, 'ms', 200);
});
