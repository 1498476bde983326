/*
 * Measures what one change in the store costs the chat list and the unread badge among 1,000
 * chats. Each case fills a fresh store, selects the list once, dispatches its actions and keeps
 * the state after each of them. The old and new lists are then compared by reference, which shows
 * whether rows that the change doesn't touch stay the same objects. Only after these checks are
 * the kept states run through both selectors to time them.
 */
import type { UnknownAction } from '@reduxjs/toolkit';

import { chatMemberActions } from '@/chats/member/slice';
import { selectChatList } from '@/chats/selectors/chatList';
import { chatsActions } from '@/chats/slice';
import { typingActions } from '@/chats/typing/slice';
import { selectBadgeChatsCount } from '@/chats/unread/badge';
import { unreadActions } from '@/chats/unread/slice';
import { draftsActions } from '@/messages/drafts/slice';
import { usersActions } from '@/people/slice';
import { authActions } from '@/session/slice';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import { presenceActions } from '@/store/presenceSlice';
import { createStore } from '@/store/store';
import type { RootState } from '@/store/types';

import { microseconds, report } from './table';

const CHATS = 1000;
const NOW = 1_800_000_000;

/**
 * The order of the checks decides: 30 is a bot though 5 and 3 divide it too, 15 is a channel, 9 a
 * group and 701 a user.
 */
const typeOf = (id: number): ChatType =>
  id % 10 === 0 ? 'bot' : id % 5 === 0 ? 'channel' : id % 3 === 0 ? 'group' : 'user';

const previewFrom = (from: number, id: number) => ({
  id,
  date: NOW + id,
  from,
  text: `Встречаемся у входа в ${id % 24} часов, билеты у меня.`,
});

const filledStore = () => {
  const store = createStore();
  const ids = Array.from({ length: CHATS }, (_, i) => i + 1);
  const recordsOf = <T>(type: ChatType, record: (id: number) => T) =>
    Object.fromEntries(ids.filter((id) => typeOf(id) === type).map((id) => [id, record(id)]));
  // This id is above 1,000, so the signed-in user is none of the people made here.
  store.dispatch(authActions.tokenReceived({ jwt: '', userId: 100_000 }));
  store.dispatch(usersActions.upsertMany(ids.map((id) => ({ id, name: `Собеседник ${id}` }))));
  // The orders run from NOW - 1 down to NOW - 1,000, all below the NOW + 100,000 that the new
  // message brings to chat 701.
  store.dispatch(
    chatsActions.addTimeline({
      items: ids.map((id) => ({ id, type: typeOf(id), order: NOW - id })),
      rooms: recordsOf('group', (id) => ({
        id,
        name: `Группа ${id}`,
        message: previewFrom(id, id),
      })),
      users: recordsOf('user', (id) => ({ message: previewFrom(id, id) })),
      channels: recordsOf('channel', (id) => ({ id, title: `Канал ${id}`, unread: id % 4 })),
      bots: recordsOf('bot', (id) => ({ id, name: `Бот ${id}`, handle: null })),
    }),
  );
  const keys = ids.map((id): ChatKey => chatKey(id, typeOf(id)));
  store.dispatch(chatMemberActions.setPinnedKeys(keys.slice(500, 505)));
  store.dispatch(chatMemberActions.setMutedKeys(keys.filter((_, i) => i % 3 === 0)));
  // Index 0 is id 1, so chats 1 to 300 become unread. The read mark in EVENTS needs this: it
  // clears user:1 and expects one row to change.
  for (const key of keys.slice(0, 300)) {
    store.dispatch(unreadActions.addMessage({ chatKey: key, messageId: 1 }));
  }
  for (const key of keys.slice(0, 50)) {
    store.dispatch(draftsActions.localEdit({ chatKey: key, text: 'Привет', date: NOW }));
  }
  return store;
};

/**
 * The type has to agree with typeOf(701), or the events would name a chat that the list doesn't
 * hold.
 */
const KEY: ChatKey = 'user:701';
const preview = previewFrom(701, 100_000);

/** What happens, and how many rows change by it. */
const EVENTS: [string, number, UnknownAction[]][] = [
  [
    'one new message',
    1,
    [
      chatsActions.bump({ chatId: 701, chatType: 'user', order: preview.date, preview }),
      unreadActions.addMessage({ chatKey: KEY, messageId: preview.id }),
    ],
  ],
  ["one user's new name", 1, [usersActions.upsertMany([{ id: 701, name: 'Анна' }])]],
  ['one draft keystroke', 1, [draftsActions.localEdit({ chatKey: KEY, text: 'П', date: NOW })]],
  ['one read mark', 1, [unreadActions.clearChat('user:1')]],
  ['one typing mark', 0, [typingActions.setTyping({ chatKey: KEY, userId: 701 })]],
  ['one person online', 0, [presenceActions.setManyOnline([{ userId: 701, online: true }])]],
];

/** The time of the selector alone. It runs after every change of the store; here the way back, too. */
const costOf = (select: (state: RootState) => unknown, states: RootState[]) => {
  // With one action the way is A, B, B, A: one change there and one back, hence the halving below.
  // It ends on the state it began with, so a repeated run meets the same changes.
  const way = [...states, ...[...states].reverse()];
  const [time] = microseconds(() => {
    for (const state of way) select(state);
  });
  return time / 2;
};

test.each(EVENTS)('%s among 1,000 chats', (name, rows, actions) => {
  const { dispatch, getState } = filledStore();
  const before = selectChatList(getState());
  expect(before).toHaveLength(CHATS);
  const states = [getState()];
  for (const action of actions) {
    dispatch(action);
    states.push(getState());
  }
  const after = selectChatList(getState());
  // A row that was rebuilt with equal contents counts as new here, because includes compares
  // references.
  const newRows = after.filter((row) => !before.includes(row)).length;
  expect(newRows).toBe(rows);
  // If no row may change, the array itself has to be the same one, too.
  expect(after === before).toBe(rows === 0);

  report(`${name}: new rows in the chat list`, newRows, 'of 1,000');
  report(`${name}: time for the chat list`, costOf(selectChatList, states), 'µs', 100);
  report(`${name}: time for the badge`, costOf(selectBadgeChatsCount, states), 'µs');
});
