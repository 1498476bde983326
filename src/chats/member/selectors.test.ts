/*
 * Checks that writing is allowed unless the status forbids it outright or carries an error, even
 * beside a permission.
 */
import { createStore } from '@/store/store';

import { selectCanSend } from './selectors';
import { chatMemberActions, type ChatMemberStatus } from './slice';

test.each<[ChatMemberStatus | null, boolean]>([
  [null, true],
  [{}, true],
  [{ canSendMessages: true, errors: [] }, true],
  [{ canSendMessages: false }, false],
  [{ canSendMessages: true, errors: ['BLOCKED_BY_OPPONENT'] }, false],
])('with the status %j the user may write: %s', (status, canSend) => {
  const { dispatch, getState } = createStore();
  // Null stands for a chat whose status was never loaded: the store then has no entry for it.
  if (status) dispatch(chatMemberActions.setStatus({ chatKey: 'user:1', status }));
  expect(selectCanSend('user:1')(getState())).toBe(canSend);
});
