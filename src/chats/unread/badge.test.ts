/*
 * Checks the badge number against a store filled through dispatched actions. Without a server
 * number the badge is the local count; otherwise it is the smaller of the server's number and the
 * local count less muted unread chats.
 */
import { chatMemberActions } from '@/chats/member/slice';
import { createStore } from '@/store/store';

import { selectBadgeChatsCount } from './badge';
import { unreadActions } from './slice';

test.each([
  { badgeChats: null, channelsInBadge: false, badge: 2 },
  { badgeChats: null, channelsInBadge: true, badge: 3 },
  { badgeChats: 1, channelsInBadge: true, badge: 1 },
  { badgeChats: 7, channelsInBadge: true, badge: 3 },
])('the badge: $badgeChats by the server, $badge in the end', ({ badge, ...counts }) => {
  const { dispatch, getState } = createStore();
  for (const key of ['user:1', 'bot:1', 'external-resource:1'] as const) {
    dispatch(unreadActions.addMessage({ chatKey: key, messageId: 1 }));
  }
  dispatch(unreadActions.bumpChannel({ chatKey: 'channel:1', postId: 1, raisesBadge: false }));
  const state = getState();
  expect(selectBadgeChatsCount({ ...state, unread: { ...state.unread, ...counts } })).toBe(badge);
});

test('the badge falls with each chat that is read, also while a muted one is unread', () => {
  const { dispatch, getState } = createStore();
  const items = { 1: [1], 2: [2], 3: [3] };
  const counts = { chatsUsers: 2, chatsGroups: 0, chatsBots: 0, chatsChannels: 1 };
  dispatch(unreadActions.setAll({ items, channelsUnread: { 1: 1, 2: 1 }, ...counts }));
  dispatch(chatMemberActions.setMutedKeys(['user:3', 'channel:2', 'user:4']));
  // The server says 2 + 0 + 0 + 1 = 3. Here 3 chats and 2 channels are unread, less the muted
  // `user:3` and `channel:2`, which also gives 3; `user:4` has nothing unread and takes nothing
  // off.
  expect(selectBadgeChatsCount(getState())).toBe(3);
  dispatch(unreadActions.clearChat('user:1'));
  expect(selectBadgeChatsCount(getState())).toBe(2);
  dispatch(unreadActions.clearChat('channel:1'));
  expect(selectBadgeChatsCount(getState())).toBe(1);
});
