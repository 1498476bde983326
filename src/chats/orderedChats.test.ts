import { chatKey } from '@/store/chatKey';

import { noChats } from './orderedChats';
import type { TimelineItem } from './types';

const item = (id: number, order: number): TimelineItem => ({ id, type: 'user', order });

const sort = (items: TimelineItem[]) => items.sort((a, b) => b.order - a.order);

test('stands as a list does that is sorted after every change', () => {
  let seed = 1;
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below;
  // Few different orders, so that equal ones are the rule.
  const randomItem = () => item(random(600), random(40));
  let twin: TimelineItem[] = [];
  let chats = noChats;

  for (let step = 0; step < 4000; step++) {
    const { id, order } = randomItem();
    const action = random(20);
    if (action === 0) {
      twin = twin.filter((other) => other.id !== id);
      chats = chats.delete(chatKey(id, 'user'));
    } else {
      const received = action === 1 ? Array.from({ length: 30 }, randomItem) : [item(id, order)];
      for (const next of received) {
        const place = twin.findIndex((other) => other.id === next.id);
        if (place < 0) twin.push(next);
        else twin[place] = next;
      }
      sort(twin);
      chats =
        action === 1
          ? chats.merge(received, (held, next) => next)
          : chats.bump({ chatId: id, chatType: 'user' }, order);
    }
    if (step % 50 === 0) expect(chats.toArray()).toEqual(twin);
  }
  expect(chats.toArray()).toEqual(twin);
  expect(chats.toArray(100)).toEqual(twin.slice(0, 100));
  const isFirst = ({ id }: TimelineItem) => chats.isAmongFirst(100, chatKey(id, 'user'));
  expect(twin.filter(isFirst)).toEqual(twin.slice(0, 100));
  expect(isFirst(item(600, 50))).toBe(false);
  expect(chats.size).toBe(twin.length);
});

test('an older list stays as it was, and a change that changes nothing gives the same list', () => {
  const before = noChats.merge([item(1, 10), item(2, 20)], (held) => held);
  const after = before.bump({ chatId: 1, chatType: 'user' }, 30).delete('user:2');
  expect(before.toArray()).toEqual([item(2, 20), item(1, 10)]);
  expect(after.toArray()).toEqual([item(1, 30)]);
  expect(before.bump({ chatId: 1, chatType: 'user' }, 10)).toBe(before);
  expect(before.bump({ chatId: 1, chatType: 'user' }, NaN)).toBe(before);
  expect(before.merge([item(2, 20)], (held) => held)).toBe(before);
  expect(before.delete('group:1')).toBe(before);
});
