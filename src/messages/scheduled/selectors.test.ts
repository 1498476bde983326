/*
 * Runs the selectors against a real store, to check both the order of the lists and that they keep
 * their identity.
 */
import { createStore } from '@/store/store';

import { selectScheduledAll, selectScheduledForChat } from './selectors';
import { scheduledActions, type ScheduledMessage } from './slice';

const message = (id: number, chatId: number, scheduleDate: number): ScheduledMessage => ({
  id,
  chatId,
  chatType: 'user',
  scheduleDate,
  text: '',
});

test('messages wait in the order of sending, and a chat keeps its list while others change', () => {
  const { dispatch, getState } = createStore();
  // Messages 2 and 3 share a send time, so the lower id goes first; message 1 is due later and
  // comes last.
  dispatch(scheduledActions.upsertMany([message(1, 1, 30), message(3, 1, 20), message(2, 2, 20)]));
  expect(selectScheduledAll(getState()).map(({ id }) => id)).toEqual([2, 3, 1]);

  const selectOfChat = selectScheduledForChat(1, 'user');
  const before = selectOfChat(getState());
  expect(before.map(({ id }) => id)).toEqual([3, 1]);
  dispatch(scheduledActions.removed(2));
  // `toBe` asks for the very same array, although the removal in chat 2 changed the items it is
  // filtered from.
  expect(selectOfChat(getState())).toBe(before);
});
