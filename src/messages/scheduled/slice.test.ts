/*
 * Follows one state through the reducer's actions to see which messages each kind of list may
 * remove.
 */
import { scheduledActions as actions, scheduledReducer, type ScheduledMessage } from './slice';

const item = (id: number, chatId: number, text = 'a'): ScheduledMessage => ({
  id,
  chatId,
  chatType: 'user',
  scheduleDate: 100,
  text,
});

test('a list replaces what it covers and leaves equal items as they are', () => {
  const added = scheduledReducer(undefined, actions.upsertMany([item(1, 7), item(2, 7)]));
  expect(added.loaded).toBe(false);
  const group = { ...item(3, 7), chatType: 'group' as const };
  // Message 1 is absent from the full list and goes. Message 2 arrives as a new but equal object,
  // so the old one must stay.
  const all = scheduledReducer(added, actions.replaceAll([item(2, 7), group, item(4, 8)]));
  expect(Object.keys(all.items)).toEqual(['2', '3', '4']);
  expect(all.items[2]).toBe(added.items[2]);
  expect(all.loaded).toBe(true);

  const chat = { chatId: 7, chatType: 'user' as const };
  // Message 3 has the same chat id but another chat type, so it survives; only message 2 is
  // replaced.
  const one = scheduledReducer(all, actions.replaceForChat({ ...chat, items: [item(5, 7)] }));
  expect(Object.keys(one.items)).toEqual(['3', '4', '5']);
  expect(Object.keys(scheduledReducer(one, actions.removed(4)).items)).toEqual(['3', '5']);
});
