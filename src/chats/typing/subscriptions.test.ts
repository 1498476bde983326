/*
 * Checks which requests go out for typing and for open chats, by replacing the messenger's send
 * with a spy. The subscriptions live in the module and outlast a test, so the first test clears
 * them at its end.
 */
import { Messenger } from '@/lib/messenger';
import type { ChatType } from '@/store/chatKey';
import { createStore } from '@/store/store';

import {
  clearTypingSubscriptions,
  resubscribeTyping,
  subscribeChat,
  subscribeTypingForChats,
  unsubscribeChat,
} from './subscriptions';

const send = vi.spyOn(Messenger, 'send').mockReturnValue();
/**
 * Splicing empties the record, so each call returns only what was sent since the one before.
 */
const sent = () =>
  send.mock.calls.splice(0).map(([, payload]) => payload as { type: string; data: unknown });

const chats = (count: number, type: ChatType = 'user') =>
  Array.from({ length: count }, (_, i) => ({ id: i + 1, type }));

test('typing marks come for the first hundred chats with people, and again after a reconnect', () => {
  // The three channels are dropped before the limit counts, so users 1 to 100 fit.
  const list = [...chats(3, 'channel'), ...chats(150)];
  subscribeTypingForChats(list);
  // The same hundred are cut out again and all are known, so nothing is sent and users 101 to 150
  // do not move up.
  subscribeTypingForChats(list);
  const [{ data }, ...more] = sent();
  const expected = chats(100).map(({ id, type }) => ({ chatId: id, chatType: type }));
  expect(data).toEqual({ list: expected });
  expect(more).toEqual([]);

  // The limit holds for one call, not for the total, which becomes 101 here.
  subscribeTypingForChats([{ id: 7, type: 'group' }]);
  resubscribeTyping();
  const added = { chatId: 7, chatType: 'group' };
  expect(sent().map((request) => request.data)).toEqual([
    { list: [added] },
    { list: [...expected, added] },
  ]);

  clearTypingSubscriptions();
  resubscribeTyping();
  expect(sent()).toEqual([]);
});

test.each<[ChatType, string[]]>([
  ['user', ['subscribeRoom', 'subscribeOnline']],
  ['group', ['subscribeRoom']],
  ['channel', ['subscribeRoom', 'unsubscribeRoom']],
  ['external-resource', ['subscribeRoom', 'unsubscribeRoom']],
])('opening and closing a chat of type %s sends %j', (type, requests) => {
  const store = createStore();
  store.dispatch(subscribeChat(5, type));
  store.dispatch(unsubscribeChat(5, type));
  expect(sent().map((request) => request.type)).toEqual(requests);
});
