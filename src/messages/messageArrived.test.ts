/*
 * Sends server events into a store filled with sample data and checks what an arriving message
 * changes: the messages held, the chat's row and preview, the unread counts and the banner.
 * `arrive` goes through `handleServerEvent`, and the tests then read the resulting state. Repeats,
 * late arrivals, own messages and channels outside the list get cases of their own. The last test
 * watches what goes out through `Messenger` instead.
 */
import { chatMemberActions } from '@/chats/member/slice';
import { chatsActions } from '@/chats/slice';
import { clearTypingSubscriptions } from '@/chats/typing/subscriptions';
import { unreadActions } from '@/chats/unread/slice';
import { Messenger } from '@/lib/messenger';
import { inAppNotifyActions } from '@/notifications/banner/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { AppStore } from '@/store/types';
import { handleServerEvent } from '@/sync/serverEvents';

import { readChat } from './requests';
import { messagesActions } from './slice';
import {
  ANNA,
  BOT,
  CHANNEL,
  filledStore,
  GROUP,
  ILYA,
  NOW,
  placedCall,
} from '../../test/sampleEvents';

const group: ChatRef = { chatId: GROUP, chatType: 'group' };
const channel: ChatRef = { chatId: CHANNEL, chatType: 'channel' };
const bot: ChatRef = { chatId: BOT, chatType: 'bot' };
const thread: ChatRef = { chatId: 9, chatType: 'external-resource' };

/**
 * Without `fields` it is the same message 900 from Ilya each time, so calling it twice plays a
 * repeated event.
 */
const arrive = (store: AppStore, chat: ChatRef, fields: object = {}) => {
  const message = { id: 900, from: ILYA, date: NOW, text: 'Ау', ...fields };
  handleServerEvent(store, { type: 'message', data: { ...chat, message, users: {} } });
};

/**
 * These are actions that have not been dispatched yet; the table hands them to the test, which
 * applies them to a new store.
 */
const mute = chatMemberActions.setMuted({ chatKey: `group:${GROUP}`, muted: true });
const open = chatsActions.setFocused({ key: `group:${GROUP}`, token: 'screen' });
const callLine = (outcome: string) => ({
  attachments: [{ type: 'call', media: 'audio', outcome }],
});

// The last three columns are the action to dispatch beforehand, whether the message counts as
// unread, and the name on the banner, where undefined means no banner. Muting, focus and a call
// take away the banner but not the count.
test.each<[string, ChatRef, object, Parameters<AppStore['dispatch']>[0] | null, boolean, unknown]>([
  ['in a group', group, {}, null, true, 'Илья'],
  ['in a muted group', group, {}, mute, true, undefined],
  ['in the chat in front', group, {}, open, true, undefined],
  ['during a call', group, {}, placedCall, true, undefined],
  ['about a missed call', group, callLine('missed'), null, true, 'Илья'],
  ['about a call that took place', group, callLine('completed'), null, false, undefined],
  ['from a bot', bot, { from: BOT }, null, true, 'Почтальон'],
  ['under a post', thread, {}, null, true, undefined],
  ['written on another device', group, { from: ANNA }, null, false, undefined],
  ['without an author', group, { from: null }, null, false, undefined],
])('a message %s', (_, chat, fields, before, isCounted, banner) => {
  const store = filledStore();
  if (before) store.dispatch(before);
  arrive(store, chat, fields);
  const key = chatKey(chat.chatId, chat.chatType);
  const { chats, inAppNotify, messages, unread } = store.getState();
  expect(messages.byChat.get(key)?.ids).toEqual([900]);
  // Only the first row is taken, so this shows that the chat has moved to the top, even when the
  // message is not counted.
  expect(chats.items.toArray(1)).toMatchObject([{ id: chat.chatId, order: NOW }]);
  expect(unread.byChat.get(key)).toEqual(isCounted ? [900] : undefined);
  expect(inAppNotify.current?.fromName).toBe(banner);
});

test.each([
  ['message', group],
  ['post', channel],
])('a %s that comes twice is news once, even when it was read in between', (_, chat) => {
  const store = filledStore();
  const key = chatKey(chat.chatId, chat.chatType);
  arrive(store, chat);
  // Kept so that `toBe` can demand the very same object after the repeat, not just equal counts.
  const first = store.getState().unread;
  arrive(store, chat);
  expect(store.getState().unread).toBe(first);
  // Reading removes the unread entry and the dismissal removes the banner; a repeat that was taken
  // for news would bring them back.
  store.dispatch(readChat(chat.chatId, chat.chatType));
  store.dispatch(inAppNotifyActions.dismiss());
  arrive(store, chat);
  const { inAppNotify, unread } = store.getState();
  // Groups keep the ids of unread messages in `byChat`, channels keep a number in `channels`.
  // Looking at both lets one test serve either kind.
  expect([unread.byChat.has(key), unread.channels[key]]).toEqual([false, undefined]);
  expect(inAppNotify.current).toBeNull();
});

test('a post that the chat list has counted is announced, but not counted again', () => {
  const store = filledStore();
  const message = { id: 900, date: NOW, from: ILYA, text: 'Ау' };
  // The list already counts 3 unread with post 900 as the last message, so the event for 900 must
  // leave the 3 alone. The post is not yet held among the chat's messages, which is why the banner
  // still shows.
  const list = { channels: { [CHANNEL]: { id: CHANNEL, unread: 3, message } } };
  handleServerEvent(store, { type: 'groupsAndContacts', data: list });
  arrive(store, channel);
  const { inAppNotify, unread } = store.getState();
  expect(unread.channels).toEqual({ [`channel:${CHANNEL}`]: 3 });
  expect(inAppNotify.current).toMatchObject({ id: 900 });
});

test.each([
  ['changes only the feed that somebody looks at', true],
  ['lists a channel that was subscribed to elsewhere', false],
])('a post %s', (_, isLooking) => {
  const store = filledStore();
  const key = 'channel:9000';
  if (isLooking) store.dispatch(chatsActions.setFocused({ key, token: 'feed' }));
  // A screen of comments covers the feed.
  store.dispatch(chatsActions.setFocused({ key: 'external-resource:9', token: 'comments' }));
  arrive(store, { chatId: 9000, chatType: 'channel' });
  const { chats, inAppNotify, messages, unread } = store.getState();
  expect(messages.byChat.get(key)?.ids).toEqual([900]);
  // The row, the unread count and the banner appear together or not at all; the post itself is
  // held in both cases.
  const isNews = [chats.items.get(key), unread.channels[key], inAppNotify.current].map(Boolean);
  expect(isNews).toEqual(Array(3).fill(!isLooking));
});

// Message 900 is a minute older than 901 but arrives after it. The row keeps the text and date of
// 901, while the unread ids stand in order of arrival.
test('an older message that comes late counts, and leaves the row to the newest', () => {
  const store = filledStore();
  arrive(store, group, { id: 901, date: NOW });
  arrive(store, group, { id: 900, date: NOW - 60, text: 'Раньше' });
  const { chats, unread } = store.getState();
  expect(chats.previews.get(`group:${GROUP}`)).toMatchObject({ id: 901, text: 'Ау' });
  expect(chats.items.get(`group:${GROUP}`)?.order).toBe(NOW);
  expect(unread.byChat.get(`group:${GROUP}`)).toEqual([901, 900]);
});

test('the echo of an own message replaces the pending copy', () => {
  const store = filledStore();
  const pending = {
    id: -1,
    from: ANNA,
    date: NOW,
    text: 'Кофе & чай',
    pending: true,
    clientId: 'a',
  };
  store.dispatch(messagesActions.optimisticAdd({ chatKey: `group:${GROUP}`, message: pending }));
  // The echo brings no `clientId` and has `&amp;` where the pending copy has `&`, so neither can
  // be compared as it stands to pair the two.
  arrive(store, group, { from: ANNA, text: 'Кофе &amp; чай' });
  const { messages, unread, inAppNotify } = store.getState();
  const held = messages.byChat.get(`group:${GROUP}`)?.entities.values();
  // One message is left: it has the server's id and keeps the `clientId` of the pending copy.
  expect(held).toMatchObject([{ id: 900, clientId: 'a' }]);
  expect(unread.byChat.has(`group:${GROUP}`)).toBe(false);
  expect(inAppNotify.current).toBeNull();
});

test.each([
  ['a new post', 0, 1],
  ['a post that comes two hours late', 7200, 0],
])('%s counts as unread; only news raises the badge', (_, age, badge) => {
  const store = filledStore();
  const counts = { chatsUsers: 0, chatsGroups: 0, chatsBots: 0, chatsChannels: 0 };
  // Starts the counts at zero, so the badge reads 1 only if the post raises it.
  store.dispatch(unreadActions.setAll({ total: 0, ...counts }));
  // At 7200 seconds the post is past the 3600 within which it is news: the channel counts it and
  // the banner shows, but the badge stays at 0.
  arrive(store, channel, { date: NOW - age });
  const { unread, inAppNotify } = store.getState();
  expect(unread.channels).toEqual({ [`channel:${CHANNEL}`]: 1 });
  expect(unread.badgeChats).toBe(badge);
  expect(inAppNotify.current).toMatchObject({ fromName: 'Погода' });
});

test('whoever is not at the top of the list gets subscribed, whoever has no name gets looked up', async () => {
  const store = filledStore();
  // Each row is a second older than the one before, so 1095 stands right above 1096 at the end.
  const items = Array.from({ length: 97 }, (_, i) => ({
    id: 1000 + i,
    type: 'user' as const,
    order: NOW - 1000 - i,
  }));
  store.dispatch(chatsActions.addTimeline({ items, rooms: {} }));
  // Subscriptions are kept outside the store, so a new store does not forget those of earlier
  // tests.
  clearTypingSubscriptions();
  const send = vi.spyOn(Messenger, 'send').mockReturnValue();
  const emit = vi.spyOn(Messenger, 'emit').mockResolvedValue([]);

  // 1095 is the last chat within the range that is subscribed already, and 1096 the first beyond
  // it. Moving 1095 to the top leaves 1096 in the same place, so its message has to subscribe.
  const [hundredth, next] = [1095, 1096];
  arrive(store, { chatId: hundredth, chatType: 'user' }, { from: hundredth });
  expect(send).not.toHaveBeenCalled();
  // The one above has moved up, past this one.
  arrive(store, { chatId: next, chatType: 'user' }, { from: next });
  const list = [{ chatId: next, chatType: 'user' }];
  expect(send.mock.calls).toEqual([['message', { type: 'subscribeChats', data: { list } }]]);

  const forward = { type: 'forward', user: { id: 77 }, message: { text: 'Вот', date: NOW } };
  arrive(store, group, { id: 901, attachments: [forward] });
  // Lookups are gathered and sent later in one request, hence the wait.
  await vi.waitFor(() => expect(emit).toHaveBeenCalled());
  // Both senders and the author of the forwarded message are asked for; Ilya, who sent it, has a
  // name in the sample data.
  const userIds = [hundredth, next, 77];
  expect(emit.mock.calls.map(([, request]) => request)).toEqual([{ type: 'getUsers', userIds }]);
});
