// @vitest-environment jsdom
import { act } from 'react';

import { messagesActions } from '@/messages/slice';
import { createStore } from '@/store/store';

import { useLanding } from './useLanding';
import { renderHook } from '../../../test/renderHook';

const KEY = 'channel:7';
const POST = 42;

const setUp = async () => {
  vi.useFakeTimers();
  const store = createStore();
  const message = { id: POST, date: 1, text: 'Здесь' };
  store.dispatch(messagesActions.received({ chatKey: KEY, message }));
  // Claims by default that each jump succeeded. It is the one method of the list handle that the
  // hook calls, hence the cast below.
  const handle = { jumpTo: vi.fn(() => true) };
  const list = { current: handle } as unknown as Parameters<typeof useLanding>[1];
  const { result } = await renderHook(store, useLanding, KEY, list);
  // Moves the fake clock within act, so that state set by the interval has been applied before the
  // test looks.
  const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  return { result, pass, ...handle };
};

test('a post lights up once it can be seen', async () => {
  const { result, pass, jumpTo } = await setUp();
  await act(async () => result.current.land(POST));
  expect(result.current.highlightedId).toBeNull();
  result.current.setProminent([String(POST)]);
  // Long enough for one more look, 250 ms after the first.
  await pass(300);
  expect(result.current.highlightedId).toBe(POST);
  await pass(5000);
  // The first look came at once, before the post was prominent; the second saw it, lit it up and
  // ended the interval. The further 5000 ms add none.
  expect(jumpTo).toHaveBeenCalledTimes(2);
});

test('a reader who scrolls away is left in peace, and nobody searches for ever', async () => {
  const { result, pass, jumpTo } = await setUp();
  await act(async () => result.current.land(POST));
  result.current.stop();
  // The post can be seen now, but the interval is gone, so nothing lights up and the count stays
  // at 1.
  result.current.setProminent([String(POST)]);
  await pass(5000);
  expect([jumpTo.mock.calls.length, result.current.highlightedId]).toEqual([1, null]);

  // Takes the post out of sight again, or the next landing would succeed at its first look.
  result.current.setProminent([]);
  await act(async () => result.current.land(POST));
  await pass(60_000);
  // One jump from the first landing and 17 from the second: the look at once and 16 more, 250 ms
  // apart, until tries has reached 16.
  expect(jumpTo).toHaveBeenCalledTimes(18);
});

test('a pinned post that is not loaded is looked for, until the reader scrolls', async () => {
  const { result, jumpTo } = await setUp();
  await act(async () => result.current.goTo(POST));
  expect(result.current.wantedId).toBeNull();
  // From here on the list says that it can't reach the post, which is what makes goTo want it. The
  // post before was reached, so nothing was wanted.
  jumpTo.mockReturnValue(false);
  await act(async () => result.current.goTo(POST - 1));
  expect(result.current.wantedId).toBe(POST - 1);
  await act(async () => result.current.stop());
  expect(result.current.wantedId).toBeNull();
});
