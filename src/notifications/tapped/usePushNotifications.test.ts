// @vitest-environment jsdom
import { act } from 'react';

import { callsActions } from '@/calls/slice';
import { chatsActions } from '@/chats/slice';
import { Messenger } from '@/lib/messenger';
import { cacheStorage } from '@/lib/storage';
import { chatSurfaceRoute } from '@/navigation/routes';
import { dismissAll, shade } from '@/platform/push/notifications.web';
import type { PushMessage } from '@/platform/push/pushMessaging.types';
import { deliverPush, startByPush } from '@/platform/push/pushMessaging.web';
import { authActions } from '@/session/slice';
import { createStore } from '@/store/store';

import { setupForegroundPresentation } from '../presentation';
import { usePushNotifications } from './usePushNotifications';
import { renderHook } from '../../../test/renderHook';

/**
 * The id goes in as text, so these tests also cover its conversion: '7' has to come out as the
 * number 7 in group(7).
 */
const pushOf = (id: number) => ({
  notification: { title: 'Друзья', body: 'Привет' },
  data: { id: String(id), type: 'group', messageId: '70' },
});
const group = (chatId: number) => ({ chatType: 'group', chatId });

let store: ReturnType<typeof createStore>;
/**
 * Does nothing until start puts the hook's unmount here, so afterEach can call it even if a test
 * failed before starting.
 */
let close = async () => {};
let path: string;
/**
 * The path is read at each call, so a test can move the user by assigning to it between two taps.
 */
const navigation = {
  currentPath: () => path,
  open: vi.fn(),
  openChat: vi.fn(),
  replace: vi.fn(),
};

const start = async () => {
  ({ unmount: close } = await renderHook(store, usePushNotifications, navigation));
};
const signIn = (userId = 1) =>
  act(async () => void store.dispatch(authActions.sessionStarted({ userId, role: null })));
const tap = (id: string) => act(async () => shade.tap(id));

/** To an app in the background, where the phone shows it and the user taps on it. */
const tapOn = async (push: PushMessage) => {
  // The page counts as hidden only while the push is delivered. The tap comes after it is visible
  // again, on the newest entry, which is the first in the shade.
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  deliverPush(push);
  visibility.mockRestore();
  await tap(shade.entries()[0].id);
};

// The shade and the mocks outlive a single test, so both are emptied before the fresh store is
// made.
beforeEach(async () => {
  vi.clearAllMocks();
  await dismissAll();
  path = '/';
  store = createStore();
  setupForegroundPresentation(store);
});
afterEach(() => close());

test('what started the app opens once the session is there, and the latest tap counts', async () => {
  startByPush(pushOf(7));
  await start();
  await signIn();
  expect(navigation.openChat.mock.calls).toEqual([[group(7)]]);

  // Outside 'authenticated' taps only wait. Group 9 replaces group 8, and the id 0 gives no
  // target, so 9 is still the one waiting when the user signs in.
  await act(async () => void store.dispatch(authActions.setPhase('authenticating')));
  await tapOn(pushOf(8));
  await tapOn(pushOf(9));
  await tapOn(pushOf(0));
  expect(navigation.openChat).toHaveBeenCalledTimes(1);
  await signIn();
  expect(navigation.openChat.mock.calls).toEqual([[group(7)], [group(9)]]);
});

// In the second row the owner, 1, isn't the user who signs in. In the third the tap is dropped
// during the login phase, before user 1 is back.
test.each([
  [1, 1, true],
  [1, 2, false],
  // Nobody knows for whom it was.
  [null, 1, false],
])('tapped while signed out, a push for %s opens for %s: %s', async (owner, userId, opens) => {
  if (owner) await cacheStorage.set('push_owner', String(owner));
  await start();
  await act(async () => void store.dispatch(authActions.loggedOut()));
  await tapOn(pushOf(7));
  await signIn(userId);
  expect(navigation.openChat).toHaveBeenCalledTimes(opens ? 1 : 0);
  // Left in storage, this owner would also be taken for the owner of pushes in the tests that
  // follow.
  await cacheStorage.remove('push_owner');
});

test('a push tapped without a connection leaves the chat alone that was opened since', async () => {
  await start();
  await tapOn(pushOf(7));
  // No chat was in front at the tap, and now group 8 is, so signing in drops the tap. The second
  // tap records group 8 as already open, and therefore goes through.
  store.dispatch(chatsActions.setFocused({ key: 'group:8', token: 'a' }));
  await signIn();
  expect(navigation.openChat).not.toHaveBeenCalled();
  await tapOn(pushOf(7));
  expect(navigation.openChat).toHaveBeenCalledOnce();
});

// Of five pushes two are posted. Group 6 comes before the session, one carries the foreign zlType,
// and one has neither id nor type. The newest is listed first, so index 1 is group 7.
test('a push to a signed-in app in front is posted by the app, quietly during a call', async () => {
  await start();
  deliverPush(pushOf(6));
  await signIn();
  deliverPush(pushOf(7));
  const from = { userId: 1, name: null, avatar: null };
  const chat = { chatId: 1, chatType: 'user', ringExpiresAt: Infinity } as const;
  store.dispatch(callsActions.incoming({ callId: 'c', seq: 1, media: 'audio', from, ...chat }));
  deliverPush(pushOf(8));
  deliverPush({ data: { ...pushOf(9).data, zlType: 'orbisfeed' } });
  deliverPush({ data: { callId: 'c' } });
  expect(shade.entries()).toMatchObject([
    { data: pushOf(8).data, title: 'Друзья', body: 'Привет', banner: false, sound: false },
    { data: pushOf(7).data, banner: true, sound: true },
  ]);
  await tap(shade.entries()[1].id);
  expect(navigation.openChat.mock.calls).toEqual([[group(7)]]);
});

test('the chat on screen stays and catches up; another one takes its place', async () => {
  await start();
  await signIn();
  const emit = vi.spyOn(Messenger, 'emit').mockResolvedValue([]);
  path = '/chat/group/7';
  await tapOn(pushOf(7));
  await tapOn(pushOf(8));
  // One request is expected for two taps. Group 7 is on screen but not loaded, so its history is
  // fetched. Group 8 isn't focused, and replacing the screen leaves the loading to the new one.
  expect(emit.mock.calls.map(([, request]) => request)).toMatchObject([
    { type: 'getChatHistory', chatId: 7, chatType: 'group' },
  ]);
  expect(navigation.openChat).not.toHaveBeenCalled();
  expect(navigation.replace.mock.calls).toEqual([[chatSurfaceRoute('group', 8)]]);
});

test('a story takes the place of the one on screen', async () => {
  await start();
  await signIn();
  // These data replace those of pushOf as a whole, leaving only its notification, which the shade
  // needs for the entry.
  const story = { data: { id: 5, type: 'user', storyPostId: 17, storyAuthorId: 5 } };
  await tapOn({ ...pushOf(5), ...story });
  path = '/story';
  await tapOn({ ...pushOf(5), ...story });
  expect(navigation.open).toHaveBeenCalledTimes(1);
  // Comparing the calls shows that both taps lead to the same route, and that only the way of
  // getting there differs.
  expect(navigation.replace.mock.calls).toEqual(navigation.open.mock.calls);
});
