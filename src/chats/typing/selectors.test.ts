/*
 * Checks the typing label of a chat by dispatching typing marks to a fresh store and reading the
 * selector between the steps. The clock is faked and starts at 0, so the time moves only when a
 * test sets it.
 */
import { usersActions } from '@/people/slice';
import { createStore } from '@/store/store';

import { selectTypingLabel } from './selectors';
import { typingActions } from './slice';

beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

test('a group names who types, until the marks are swept away', () => {
  const { dispatch, getState } = createStore();
  const selectLabel = selectTypingLabel('group:1', true);
  const type = (userId: number) =>
    dispatch(typingActions.setTyping({ chatKey: 'group:1', userId }));
  const label = () => selectLabel(getState());

  dispatch(usersActions.upsertMany([{ id: 7, name: 'Анна Ким' }]));
  expect(label()).toBeNull();
  type(10);
  expect(label()).toBe('Пользователь печатает…');
  type(7);
  // The ids sort to 7, 10, 30, so user 7 is named and the other two are counted.
  type(30);
  expect(label()).toBe('Анна и ещё 2 печатают…');

  // All three marks expired at 4000, but neither marks nor users changed, so the memoized label
  // stays until the prune.
  vi.setSystemTime(10_000);
  expect(label()).toBe('Анна и ещё 2 печатают…');
  dispatch(typingActions.prune(10_000));
  expect(label()).toBeNull();
});

test('other chats name nobody', () => {
  const { dispatch, getState } = createStore();
  dispatch(typingActions.setTyping({ chatKey: 'user:7', userId: 7 }));
  expect(selectTypingLabel('user:7', false)(getState())).toBe('печатает…');
});
