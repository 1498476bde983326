import { act } from 'react';

import { chatsActions } from '@/chats/slice';
import { createStore } from '@/store/store';

import { renderHook } from '../../../test/renderHook';
import { useCalmChatList } from './useCalmChatList';

beforeEach(() => vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => vi.useRealTimers());

test('a message shows at once, and a flood of them a few times a second', async () => {
  const store = createStore();
  let drawn = 0;
  const useCountedList = () => {
    drawn++;
    return useCalmChatList().map(({ chatId }) => chatId);
  };
  const { result, unmount } = await renderHook(store, useCountedList);
  const messageFrom = (chatId: number) =>
    store.dispatch(chatsActions.bump({ chatId, chatType: 'user', order: chatId }));

  await act(async () => messageFrom(1));
  expect(result.current).toEqual([1]);

  drawn = 0;
  for (let i = 2; i <= 31; i++) {
    await act(async () => {
      messageFrom(i);
      vi.advanceTimersByTime(1000 / 30);
    });
  }
  expect(drawn).toBeLessThan(5);
  await act(async () => vi.advanceTimersByTime(300));
  expect(result.current).toHaveLength(31);

  await act(async () => vi.advanceTimersByTime(300));
  await act(async () => messageFrom(32));
  expect(result.current[0]).toBe(32);
  await unmount();
  expect(vi.getTimerCount()).toBe(0);
});
