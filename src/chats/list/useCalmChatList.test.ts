// @vitest-environment jsdom
import { act } from 'react';

import { chatsActions } from '@/chats/slice';
import { createStore } from '@/store/store';

import { useCalmChatList } from './useCalmChatList';
import { renderHook } from '../../../test/renderHook';

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => vi.useRealTimers());

const setUp = async () => {
  const store = createStore();
  // Counts how often the hook renders, which is what a flood of messages must not drive up.
  const count = { drawn: 0 };
  const useCountedList = () => {
    count.drawn++;
    const { rows, hold } = useCalmChatList();
    return { chats: rows.map(({ chatId }) => chatId), hold };
  };
  const hook = await renderHook(store, useCountedList);
  // The id doubles as the order, so a chat with a higher id stands further up.
  const messageFrom = (chatId: number) =>
    store.dispatch(chatsActions.bump({ chatId, chatType: 'user', order: chatId }));
  return { ...hook, count, messageFrom };
};

test('a message shows at once, and a flood of them a few times a second', async () => {
  const { result, unmount, count, messageFrom } = await setUp();

  await act(async () => messageFrom(1));
  expect(result.current.chats).toEqual([1]);

  // Thirty messages, a thirtieth of a second apart, fill one second. With a pause of 300 ms
  // between draws, the list is drawn about three times.
  count.drawn = 0;
  for (let i = 2; i <= 31; i++) {
    await act(async () => {
      messageFrom(i);
      vi.advanceTimersByTime(1000 / 30);
    });
  }
  expect(count.drawn).toBeLessThan(5);
  // The last messages came during a pause and show when it ends.
  await act(async () => vi.advanceTimersByTime(300));
  expect(result.current.chats).toHaveLength(31);

  // That draw began a pause of its own, which has to run out before message 32 can show at once.
  await act(async () => vi.advanceTimersByTime(300));
  await act(async () => messageFrom(32));
  expect(result.current.chats[0]).toBe(32);
  await unmount();
  expect(vi.getTimerCount()).toBe(0);
});

test('nothing moves under a finger, whatever else is drawn again', async () => {
  const { result, render, messageFrom } = await setUp();
  await act(async () => messageFrom(1));
  result.current.hold(true);
  await act(async () => {
    messageFrom(2);
    vi.advanceTimersByTime(5000);
  });
  // A render for another reason reads the held rows, not the store's newer ones.
  await render();
  expect(result.current.chats).toEqual([1]);

  result.current.hold(false);
  // Letting go shows the waiting message only after the 100 ms that a press may need.
  await act(async () => vi.advanceTimersByTime(100));
  expect(result.current.chats).toEqual([2, 1]);
});
