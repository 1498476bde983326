/*
 * Checks how reported deletions are read, how the chats held here are split into requests and when
 * an open chat closes.
 */
import type { ChatKey } from '@/store/chatKey';

import type { TimelineItem } from '../types';
import { closesOpenChat, heldDeletableRefs, parseChatWasDeleted, parseDeletedChats } from './rules';

// A mid that is no valid id, such as 0 or 1.5, becomes a null floor, whereas a group or a chat id
// given as text rejects the whole deletion.
test.each([
  [
    { chatId: 5, chatType: 'bot', mid: 120 },
    { id: 5, type: 'bot', floor: 120 },
  ],
  [
    { chatId: 5, chatType: 'user', mid: 0 },
    { id: 5, type: 'user', floor: null },
  ],
  [
    { chatId: 5, chatType: 'user', mid: 1.5 },
    { id: 5, type: 'user', floor: null },
  ],
  [{ chatId: 5, chatType: 'group', mid: 120 }, null],
  [{ chatId: '5', chatType: 'user', mid: 120 }, null],
  [null, null],
])('the deletion %j reads as %j', (data, deleted) =>
  expect(parseChatWasDeleted(data)).toEqual(deleted),
);

test('an answer about deleted chats counts as a whole or not at all, its entries one by one', () => {
  const chat = { chatId: 5, chatType: 'user', mid: 9, hidden: true };
  // Only the first and the last entry survive: the others lack a floor, name a group or are no
  // record. hidden has to be exactly true, so 1 reads as false.
  const chats = [
    chat,
    { ...chat, mid: 0 },
    { ...chat, chatType: 'group' },
    null,
    { ...chat, hidden: 1 },
  ];
  expect(parseDeletedChats({ status: true, chats })).toEqual([
    { id: 5, type: 'user', floor: 9, hidden: true },
    { id: 5, type: 'user', floor: 9, hidden: false },
  ]);
  for (const reply of [{ chats }, { status: true }, chats, null]) {
    expect(parseDeletedChats(reply)).toBeNull();
  }
});

test('chats are asked about once each, 500 at a time', () => {
  // Ids run from 1 to 1200, odd ones for bots and even ones for users.
  const items = Array.from({ length: 1200 }, (_, i): TimelineItem => {
    return { id: i + 1, type: i % 2 ? 'user' : 'bot', order: 0 };
  });
  const others: TimelineItem[] = [
    { id: 1, type: 'group', order: 0 },
    { id: -4, type: 'user', order: 0 },
  ];
  // The first key repeats a listed chat and the second is new; the rest can't be deleted. That
  // makes 1201 chats, or 500, 500 and 201.
  const keys = ['user:2', 'user:5000', 'channel:1', 'user', ':3'] as ChatKey[];
  const portions = heldDeletableRefs([...others, ...items], keys);
  expect(portions.map(({ length }) => length)).toEqual([500, 500, 201]);
  expect(portions[0][0]).toEqual({ chatId: 1, chatType: 'bot' });
  // Listed chats come before message keys, so the only new key ends the last portion.
  expect(portions[2][200]).toEqual({ chatId: 5000, chatType: 'user' });
  expect(heldDeletableRefs(others, [])).toEqual([]);
});

test('an open chat closes only for a deletion that it has not seen', () => {
  expect([closesOpenChat(undefined, 0), closesOpenChat(2, 2), closesOpenChat(3, 2)]).toEqual([
    false,
    false,
    true,
  ]);
});
