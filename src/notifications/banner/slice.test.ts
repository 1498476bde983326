/*
 * Runs the real store to check that focusing a chat clears the notice about it, and that about no
 * other.
 */
import { chatsActions } from '@/chats/slice';
import { createStore } from '@/store/store';

import { inAppNotifyActions } from './slice';

test('a notice goes away when its own chat is opened', () => {
  const { dispatch, getState } = createStore();
  const notice = { id: 9, fromName: null, avatarUrl: null, text: 'Ау' };
  dispatch(inAppNotifyActions.show({ ...notice, chatId: 2, chatType: 'user' }));
  // The same id under another type makes another key, so the notice has to stay.
  dispatch(chatsActions.setFocused({ key: 'group:2', token: 'a' }));
  expect(getState().inAppNotify.current).not.toBeNull();
  dispatch(chatsActions.setFocused({ key: 'user:2', token: 'a' }));
  expect(getState().inAppNotify.current).toBeNull();
});
