/*
 * Checks that route parameters count only once `forwardRoute` has handed them over, that malformed
 * ids are dropped, and that messages keep the order of their chat.
 */
import { createStore } from '@/store/store';

import { messagesActions } from '../slice';
import { forwardRoute, loadedOf, toForward } from './params';

test.each([
  [
    { ids: '12,x,0,-3,15', from: 'user:2' },
    { messageIds: [12, 15], from: 'user:2', postId: null },
  ],
  [{ postId: '7' }, { messageIds: [], postId: 7 }],
  [{ postId: '7.5' }, { postId: null }],
  [{ postId: '-7' }, { postId: null }],
])('%j', (params, expected) => {
  // Must run before `forwardRoute` is called with the same parameters, which would make them
  // count.
  expect(toForward(params)).toMatchObject({ messageIds: [], postId: null });
  expect(toForward(forwardRoute(params as { postId: string }).params)).toMatchObject(expected);
});

test('messages are forwarded in the order of their chat, without those that are not loaded', () => {
  const { dispatch, getState } = createStore();
  const messages = [10, 20, 30].map((id) => ({ id, date: id, text: '' }));
  dispatch(messagesActions.syncMerged({ chatKey: 'user:2', messages }));
  expect(loadedOf(getState(), 'user:2', [30, 5, 10])).toEqual([10, 30]);
});
