/*
 * Varies one base notification row by row and puts each variant to both predicates, so the table
 * shows where they part: a message of another chat doesn't belong to group:7, yet may be swept.
 * The last test compares two maps of unread messages.
 */
import type { ChatKey } from '@/store/chatKey';
import { keyMap } from '@/store/keyMap';

import {
  clearedChatKeys,
  isSweepableNotification,
  notificationBelongsToChat,
} from './cleanupRules';

const shown = { id: '1', title: 'Анна & Ко', data: null, sticky: false };
const ofGroup = { id: 7, type: 'group', messageId: 1 };

test.each([
  ['data that names the chat', { data: ofGroup }, true, true],
  ['data that names another', { data: { ...ofGroup, id: '8' }, title: 'Анна & Ко' }, false, true],
  ['no data but the title', {}, true, true],
  ['no data and another title', { title: 'Анна' }, false, true],
  ['a call that goes on', { data: ofGroup, sticky: true }, false, false],
  ['a story', { data: { ...ofGroup, storyPostId: '5' } }, false, false],
  ["another app's", { data: { ...ofGroup, zlType: 'orbisfeed' } }, false, false],
  ['a channel', { data: { id: '3', type: 'channel' } }, false, false],
  ['a comment', { data: { id: '3', type: 'external-resource' } }, false, false],
])('a notification with %s', (_, fields, belongs, isSweepable) => {
  const notification = { ...shown, ...fields };
  expect(notificationBelongsToChat(notification, 'group:7', 'Анна & Ко')).toBe(belongs);
  expect(isSweepableNotification(notification)).toBe(isSweepable);
});

test('a chat without a known name claims no notification by its title', () => {
  // Two missing titles are equal, too, so null has to be ruled out before the comparison.
  expect(notificationBelongsToChat({ ...shown, title: null }, 'group:7', null)).toBe(false);
});

test('the chats in which the last unread message was read', () => {
  const before = keyMap<ChatKey, number[]>([
    ['user:1', [10]],
    ['user:2', [11, 12]],
    ['group:3', [13]],
    ['bot:4', []],
  ]);
  const after = keyMap<ChatKey, number[]>([
    ['user:2', [12]],
    ['group:3', []],
    ['user:5', [14]],
  ]);
  // user:1 is gone from the later map and group:3 is empty there, so both count. user:2 still has
  // 12, bot:4 had nothing before, and user:5 is new.
  expect(clearedChatKeys(before, after).sort()).toEqual(['group:3', 'user:1']);
});
