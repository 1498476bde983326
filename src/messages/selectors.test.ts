/*
 * Checks the chat selectors on a real store: each test makes its own, dispatches actions where it
 * needs messages, and reads the state through the selectors. The order that the reducer gives the
 * messages is therefore tested along with them.
 */
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { selectChatHasMore, selectChatMessages, selectMyLastEditableMessage } from './selectors';
import { messagesActions } from './slice';
import type { Message } from './types';

const own = (id: number, fields: Partial<Message> = {}): Message => ({
  id,
  from: 1,
  date: Math.abs(id),
  text: 'Привет',
  ...fields,
});

test('a chat that was never loaded is empty and has more', () => {
  const state = createStore().getState();
  expect(selectChatMessages('user:1')(state)).toEqual([]);
  expect(selectChatHasMore('user:1')(state)).toBe(true);
});

test('the list changes only with its messages', () => {
  const { dispatch, getState } = createStore();
  const selectMessages = selectChatMessages('user:1');
  // Each call builds new message objects, and the second differs in `hasMore` too, yet the
  // selected array must be the very same one.
  const load = (hasMore: boolean) => {
    const messages = [own(2), own(1)];
    dispatch(messagesActions.historyLoaded({ chatKey: 'user:1', messages, hasMore }));
    return selectMessages(getState());
  };
  const before = load(true);
  expect(before.map(({ id }) => id)).toEqual([1, 2]);
  expect(load(false)).toBe(before);
});

test('the last own message that can still be edited', () => {
  const { dispatch, getState } = createStore();
  dispatch(authActions.tokenReceived({ jwt: '', userId: 1 }));
  const add = (message: Message) =>
    dispatch(messagesActions.optimisticAdd({ chatKey: 'user:2', message }));
  // From the end, -4 is still pending and 3 is by user 2, so the answer is 2.
  const lastId = () => selectMyLastEditableMessage('user:2')(getState())?.id;
  expect(lastId()).toBeUndefined();
  add(own(1));
  add(own(2));
  add(own(3, { from: 2 }));
  add(own(-4, { pending: true }));
  expect(lastId()).toBe(2);
});
