// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { typingActions } from './slice';
import { useTypingSweep } from './useTypingSweep';
import { renderHook } from '../../../test/renderHook';

// Only the clock and timeouts are faked; other ways of scheduling stay real.
beforeEach(() => vi.useFakeTimers({ now: 0, toFake: ['Date', 'setTimeout', 'clearTimeout'] }));
afterEach(() => vi.useRealTimers());

test('marks go as they expire, and no timer is left behind', async () => {
  const store = createStore();
  const typists = () => Object.keys(store.getState().typing.byChat['group:1'] ?? {});
  const type = (userId: number) =>
    store.dispatch(typingActions.setTyping({ chatKey: 'group:1', userId }));
  const pass = (ms: number) => act(async () => vi.advanceTimersByTime(ms));
  // User 5's mark expires at 4000 and user 6's at 6000.
  type(5);
  vi.setSystemTime(2000);
  type(6);
  vi.setSystemTime(3000);

  const { unmount } = await renderHook(store, useTypingSweep);
  // From 3000 the timer waits 1000 plus the margin of 50, so at 4049 it has not fired yet.
  await pass(1049);
  expect(typists()).toEqual(['5', '6']);
  await pass(1);
  expect(typists()).toEqual(['6']);
  // The next timer starts at 4050 and waits 1950 plus 50.
  await pass(2000);
  expect(typists()).toEqual([]);
  expect(vi.getTimerCount()).toBe(0);

  // Set at 6050, this mark expires at 10050.
  await act(async () => void type(7));
  // The clock is put back.
  vi.setSystemTime(0);
  // The timer fires when the clock shows only 4050, and still removes the mark because it prunes
  // by the expiry it was set for.
  await pass(4050);
  expect(typists()).toEqual([]);

  await act(async () => void type(8));
  expect(vi.getTimerCount()).toBe(1);
  await unmount();
  expect(vi.getTimerCount()).toBe(0);
});
