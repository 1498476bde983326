/*
 * Runs the row selector against a real store and looks at what it returns after each change. One
 * part checks the order of the rows and their flags, the others check identity: an item whose row
 * stays the same must be the same object, or the row would be drawn again. `begin` gives each test
 * its own store and selector, so nothing carries over between tests.
 */
import { unreadActions } from '@/chats/unread/slice';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { createStore } from '@/store/store';

import { createMessageItems } from './messageItems';

const KEY = 'group:7';
const DAY = 24 * 3600;
/**
 * In seconds, like the dates of messages. `Date.UTC` counts months from 0, so 4 is May.
 */
const NOON = Date.UTC(2026, 4, 10, 12) / 1000;

/**
 * The id is added to the date, so higher ids are newer unless `fields`, spread last, says
 * otherwise.
 */
const message = (id: number, fields: Partial<Message> = {}): Message => ({
  id,
  from: 1,
  date: NOON + id,
  text: `Сообщение ${id}`,
  ...fields,
});

/**
 * The selector is made once and kept, since it compares each state with the one it saw before.
 */
const begin = (...messages: Message[]) => {
  const store = createStore();
  const select = createMessageItems(KEY);
  const load = (page: Message[]) =>
    store.dispatch(messagesActions.historyLoaded({ chatKey: KEY, messages: page, hasMore: true }));
  load(messages);
  return { store, load, items: () => select(store.getState()) };
};

test('the newest comes first, with the days, the runs and the unread band in their places', () => {
  const { store, items } = begin(
    message(1),
    message(2, { from: 2 }),
    message(3, { from: 2, date: NOON + DAY }),
    message(4, { from: 2, date: 0 }),
  );
  store.dispatch(unreadActions.setBoundary({ chatKey: KEY, messageId: 2 }));
  // Keeps the id and the names of the flags that are true, in the order in which the item lists
  // them. Message 2 isn't the last of its run, as message 3 has the same author, though it is from
  // the next day.
  const shown = items().map(({ msg, ...place }) => [
    msg.id,
    ...Object.entries(place)
      .filter(([, is]) => is)
      .map(([name]) => name),
  ]);
  expect(shown).toEqual([
    [3, 'showDate', 'lastOfRun'],
    [2, 'showUnread'],
    [1, 'showDate', 'lastOfRun'],
    // Without a date it stands before all others, on a day of its own.
    [4, 'showDate', 'lastOfRun'],
  ]);
});

const { received, deleted, edited, sentAck, optimisticAdd } = messagesActions;
const at = { chatKey: KEY } as const;

// The last column is how many items may be made anew. A message 40 costs two: its own item, and
// that of 30, which stops being the last of its run. Deleting 20 costs none, since 10 and 30 have
// one author and one day.
test.each([
  ['a new one', [received({ ...at, message: message(40) })], 2],
  ['one of another day', [received({ ...at, message: message(40, { date: NOON + DAY }) })], 2],
  ['one in between', [received({ ...at, message: message(15, { from: 2 }) })], 2],
  ['a deleted one', [deleted({ ...at, messageId: 20 })], 0],
  ['a changed one', [edited({ ...at, messageId: 10, text: 'Иначе' })], 1],
  ['the unread band', [unreadActions.setBoundary({ ...at, messageId: 20 })], 1],
  [
    'an own one on its way, then sent',
    [
      optimisticAdd({
        ...at,
        message: message(-1, { clientId: 'a', pending: true, date: NOON + 99 }),
      }),
      sentAck({ ...at, tempId: -1, clientId: 'a', id: 50, order: NOON + 99 }),
    ],
    2,
  ],
])('%s leaves all other items as they are', (_, actions, most) => {
  // The ids 10, 20 and 30 leave room for 15 in between.
  const { store, items } = begin(...[0, 1, 2].map((i) => message(10 * (i + 1), { from: 1 })));
  const before = items();
  actions.forEach((action) => {
    store.dispatch(action);
    // Selecting after each action makes the selector go through the state in between, such as the
    // pending message before its ack.
    items();
  });
  // A selector without a past builds all items from nothing, so a stale flag in a reused item
  // would show here.
  expect(items()).toEqual(createMessageItems(KEY)(store.getState()));
  // `includes` compares objects by identity, so an equal copy counts as new.
  expect(items().filter((item) => !before.includes(item)).length).toBeLessThanOrEqual(most);
});

// Message 10 loses its date, because 9 now stands before it on the same day.
test('an older page changes no item but the one that it joins', () => {
  const { load, items } = begin(message(10), message(11), message(12));
  const before = items();
  load([message(7), message(8), message(9)]);
  expect(items().map(({ msg }) => msg.id)).toEqual([12, 11, 10, 9, 8, 7]);
  expect(items()[0]).toBe(before[0]);
  expect(items()[1]).toBe(before[1]);
  expect(items()[2]).toMatchObject({ showDate: false });
});
