/*
 * Checks what the selectors make of a real store that is filled through the slices' own actions:
 * who sees the bar of a running chat call, and that one call's view doesn't carry over to the
 * next. Each step builds on the state the dispatches before it have left, so their order matters.
 * The last test needs no store and puts a call record straight to isDirect.
 */
import { usersActions } from '@/people/slice';
import { createStore } from '@/store/store';

import { isDirect, newCall } from './callRecord';
import { selectActiveCallBar, selectCallView } from './selectors';
import { callsActions } from './slice';
import type { ActiveChatCall } from './types';

const call = { callId: 'c', media: 'audio', chatId: 1, chatType: 'group' } as const;
const joined = { ...call, seq: 1, alreadyActive: true, grant: null };

test('the bar shows the call of a chat to those who are not in it', () => {
  const { dispatch, getState } = createStore();
  // One selector serves the whole test, since what it remembers belongs to the instance and the
  // identity check below depends on it.
  const selectBar = selectActiveCallBar(1, 'group');
  expect(selectBar(getState())).toBeNull();

  dispatch(usersActions.upsertMany([{ id: 7, name: 'Анна' }]));
  // User 3 isn't in the store, so the bar must still list them, with null for the name.
  const running: ActiveChatCall = { ...call, participants: [7, 3], createdAt: 1 };
  dispatch(callsActions.chatCallStarted({ chatId: 1, chatType: 'group', call: running }));
  const bar = selectBar(getState());
  expect(bar).toEqual({
    callId: 'c',
    media: 'audio',
    people: [
      { userId: 7, name: 'Анна', avatar: null },
      { userId: 3, name: null, avatar: null },
    ],
  });
  // Someone outside the call changes the users in the store. The bar must remain the very same
  // object, not just an equal one, so that nothing renders again for it.
  dispatch(usersActions.upsertMany([{ id: 5, name: 'Борис' }]));
  expect(selectBar(getState())).toBe(bar);

  // The user's own current call is now in this chat, which hides the bar although the chat's call
  // still runs.
  dispatch(callsActions.outgoingStarted(joined));
  expect(selectBar(getState())).toBeNull();
});

test('each call starts with a view of its own', () => {
  const { dispatch, getState } = createStore();
  const page = () => selectCallView(getState()).page;
  dispatch(callsActions.outgoingStarted(joined));
  dispatch(callsActions.setViewPage({ callId: 'c', page: 2 }));
  expect(page()).toBe(2);
  // Page 2 belonged to call 'c' and must be gone as soon as the user leaves, not only when 'd'
  // begins.
  dispatch(callsActions.left({ callId: 'c' }));
  expect(page()).toBe(0);
  dispatch(callsActions.outgoingStarted({ ...joined, callId: 'd' }));
  expect(page()).toBe(0);
});

test('a call goes between the devices until it falls back', () => {
  const record = newCall({ ...call, phase: 'active', seq: 1, mediaMode: 'p2p' });
  expect(isDirect(record)).toBe(true);
  // The mode is still 'p2p' here; the fallback alone decides.
  expect(isDirect({ ...record, p2pFellBack: true })).toBe(false);
});
