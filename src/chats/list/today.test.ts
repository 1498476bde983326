// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useToday } from './today';
import { renderHook } from '../../../test/renderHook';

afterEach(() => vi.useRealTimers());

test('a new day is noticed within a minute, and at once when the app comes back', async () => {
  // Half a minute before midnight, so the first tick of the interval falls on the next day. Only
  // the date and the interval are faked.
  vi.useFakeTimers({
    now: new Date(2027, 0, 1, 23, 59, 30),
    toFake: ['Date', 'setInterval', 'clearInterval'],
  });
  const { result, unmount } = await renderHook(createStore(), useToday);
  const first = result.current;
  await act(async () => vi.advanceTimersByTime(60_000));
  const second = result.current;
  expect(second).not.toBe(first);

  // Setting the clock runs no timers, so the new day can only come from the event below.
  vi.setSystemTime(new Date(2027, 0, 3, 8));
  await act(async () => void document.dispatchEvent(new Event('visibilitychange')));
  expect(result.current).not.toBe(second);
  await unmount();
  // The interval must not outlive the component.
  expect(vi.getTimerCount()).toBe(0);
});
