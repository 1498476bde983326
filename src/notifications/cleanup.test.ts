// @vitest-environment jsdom
import { chatsActions } from '@/chats/slice';
import { unreadActions } from '@/chats/unread/slice';
import type { UnreadSnapshot } from '@/chats/unread/snapshot';
import type { NotificationData } from '@/platform/push/notifications.types';
import { dismissAll, shade } from '@/platform/push/notifications.web';
import type { ChatKey } from '@/store/chatKey';
import { connectionActions } from '@/store/connectionSlice';
import { resetData } from '@/store/rootReducer';
import { createStore } from '@/store/store';

import {
  clearNotificationsOnLogout,
  dismissDeletedMessageNotification,
  noteUnreadSnapshot,
  setupNotificationCleanup,
} from './cleanup';

let store: ReturnType<typeof createStore>;

beforeEach(async () => {
  // The shade belongs to the module and outlives a test, so what the last one left has to go
  // first.
  await dismissAll();
  store = createStore();
  setupNotificationCleanup(store);
});
// It goes on following the app.
afterEach(() => void store.dispatch(resetData()));

/**
 * A notification without data can be tied to a chat by its title alone; a sticky one stands for a
 * call here.
 */
const post = (title: string, data: NotificationData | null = null, sticky = false) =>
  shade.post({ title, data, sticky, body: '', banner: true, sound: true, onTap() {} });

/**
 * One of each kind. The first carries its ids as text and the third as numbers, and both have to
 * match. The second has only a name, the story has a post instead of a message, and the call is
 * sticky.
 */
const postFromMany = () => {
  post('Друзья', { id: '7', type: 'group', messageId: '70' });
  post('Анна & Ко');
  post('Семья', { id: 8, type: 'group', messageId: 80 });
  post('Новости', { id: 3, type: 'channel', messageId: 30 });
  post('История', { id: 1, type: 'user', storyPostId: 5, storyAuthorId: 1 });
  post('Звонок', null, true);
};

const left = () => shade.entries().map(({ title }) => title);
/**
 * Notifications go asynchronously, hence the wait. Both lists are sorted, so their order doesn't
 * matter.
 */
const expectLeft = (...titles: string[]) =>
  vi.waitFor(() => expect(left().sort()).toEqual(titles.sort()));

/**
 * The store takes the counts first, since noteUnreadSnapshot is given nothing but the store.
 */
const snapshot = (fields: UnreadSnapshot) => {
  store.dispatch(unreadActions.setAll(fields));
  noteUnreadSnapshot(store);
};
const focus = (key: ChatKey) => store.dispatch(chatsActions.setFocused({ key, token: key }));

// The store has the bot's name with '&amp;' and the shade with '&', so the two match only once
// decoded. Each focus takes away one more entry, while the story and the call stay throughout.
test('an open chat has no notifications, whether they carry its id or only its name', async () => {
  store.dispatch(chatsActions.botInfoLoaded({ botId: 4, name: 'Анна &amp; Ко' }));
  postFromMany();
  focus('group:7');
  await expectLeft('Анна & Ко', 'Семья', 'Новости', 'История', 'Звонок');
  focus('bot:4');
  await expectLeft('Семья', 'Новости', 'История', 'Звонок');
  focus('channel:3');
  await expectLeft('Семья', 'История', 'Звонок');
});

// Group 8 has two unread messages. Reading 80 leaves its notification, though that is the one it
// tells of, because 81 is still unread. Once 81 is read too, it goes together with the one that
// has only a name; the channel's, the story's and the call's stay.
test('what is read elsewhere leaves the shade; with nothing unread all messages do', async () => {
  snapshot({ itemsRoom: { 7: [70], 8: [80, 81] } });
  postFromMany();
  store.dispatch(unreadActions.removeMessages([70, 80]));
  await expectLeft('Анна & Ко', 'Семья', 'Новости', 'История', 'Звонок');
  store.dispatch(unreadActions.removeMessages([81]));
  await expectLeft('Новости', 'История', 'Звонок');
});

// Hydrated counts alone leave the badge at 0; a snapshot with one message in each of two groups
// makes it 2. Logging out clears the sticky call as well, and the next snapshot has to count again
// on the same store.
test('the number on the icon follows what is surely known', async () => {
  store.dispatch(unreadActions.hydrated({ 'group:7': [70] }));
  expect(shade.badge()).toBe(0);
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  expect(shade.badge()).toBe(2);

  post('Звонок', null, true);
  await clearNotificationsOnLogout();
  store.dispatch(resetData());
  expect([shade.badge(), left()]).toEqual([0, []]);
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  expect(shade.badge()).toBe(2);
});

// The snapshot that arrives while disconnected clears nothing. The one after the connection is
// back does, even though it still lists 70 as unread, because group 7 is open. Group 8 is unread
// and not open, so it keeps its notification.
test('the first snapshot after a reconnect removes what came meanwhile for the open chat', async () => {
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  focus('group:7');
  store.dispatch(connectionActions.setStatus('disconnected'));
  postFromMany();
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  expect(left()).toContain('Друзья');
  store.dispatch(connectionActions.setStatus('connected'));
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  await expectLeft('Анна & Ко', 'Семья', 'Новости', 'История', 'Звонок');
});

/**
 * Hides the page by faking its state and sending the event by hand. The returned function restores
 * the state before it sends the event again, so that listeners read the state after the return.
 */
const leave = () => {
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
  document.dispatchEvent(new Event('visibilitychange'));
  return function comeBack() {
    visibility.mockRestore();
    document.dispatchEvent(new Event('visibilitychange'));
  };
};

// Focus, connection and snapshot all point at group 7, yet none of them may clear it while the
// page is hidden.
test('a chat that was left open keeps its notifications until the user comes back', async () => {
  const comeBack = leave();
  focus('group:7');
  postFromMany();
  store.dispatch(connectionActions.setStatus('connected'));
  snapshot({ itemsRoom: { 7: [70], 8: [80] } });
  // What the snapshot has dismissed goes before this one.
  await dismissDeletedMessageNotification(80);
  expect(left()).toContain('Друзья');

  comeBack();
  // 'Семья' is missing because its message 80 was dismissed above, not because of the return.
  await expectLeft('Анна & Ко', 'Новости', 'История', 'Звонок');
});

// The focus moves on in the same turn as the return. Group 7 must not be cleared in between, so
// only the channel's notification goes.
test('nor does a chat lose them that is only passed on the way to what a tapped notification opens', async () => {
  const comeBack = leave();
  focus('group:7');
  postFromMany();
  comeBack();
  focus('channel:3');
  await expectLeft('Друзья', 'Анна & Ко', 'Семья', 'История', 'Звонок');
});

/**
 * Ends connected but without a snapshot since, so what is unread isn't known at that moment.
 */
const reconnect = () => {
  store.dispatch(connectionActions.setStatus('disconnected'));
  store.dispatch(connectionActions.setStatus('connected'));
};

// The last column lists what stays besides the three entries that remain in each row. News in
// group 9, or a connection without a snapshot yet, keeps notifications that otherwise go on the
// return.
test.each([
  ['has nothing new', () => {}, []],
  ['has new messages', () => snapshot({ itemsRoom: { 9: [90] } }), ['Анна & Ко', 'Семья']],
  ['may have new messages', reconnect, ['Анна & Ко', 'Семья']],
])(
  'while nobody looks, only what is read elsewhere goes, and the rest once somebody does who %s',
  async (_, happens, kept) => {
    // Makes 70 known as unread, so that the empty snapshot below shows it as read elsewhere and
    // 'Друзья' goes. Message 80 was never listed, and its notification stays while the page is
    // hidden.
    snapshot({ itemsRoom: { 7: [70] } });
    const comeBack = leave();
    postFromMany();
    reconnect();
    snapshot({});
    await expectLeft('Анна & Ко', 'Семья', 'Новости', 'История', 'Звонок');

    // Faked from here on, so that runAllTimers can end a delay after the return without real
    // waiting. `happens` has to come before that, or the news would arrive too late to count.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    comeBack();
    happens();
    vi.runAllTimers();
    vi.useRealTimers();
    // What the return has dismissed goes before this one.
    await dismissDeletedMessageNotification(0);
    expect(left().sort()).toEqual([...kept, 'Новости', 'История', 'Звонок'].sort());
  },
);

// The ids are given as numbers, though 'Друзья' carries its own as the text '70'. Four of the six
// remain.
test('a deleted message takes its notification along', async () => {
  postFromMany();
  await dismissDeletedMessageNotification(70);
  await dismissDeletedMessageNotification(80);
  expect(left()).not.toEqual(expect.arrayContaining(['Друзья']));
  expect(left()).not.toEqual(expect.arrayContaining(['Семья']));
  expect(left()).toHaveLength(4);
});
