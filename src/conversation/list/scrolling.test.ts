// @vitest-environment jsdom
import type { Message } from '@/messages/types';
import { createStore } from '@/store/store';

import { useRevealOnInsert } from './useRevealOnInsert';
import { useSettleAfterDelete } from './useSettleAfterDelete';
import { renderHook } from '../../../test/renderHook';

/**
 * Well beyond `NEAR_BOTTOM_PX`, so nearness can't be the reason for a scroll.
 */
const FAR_UP = 3000;
/**
 * Stands in for the list's ref. The hooks read `offset` from it, and tests change it to move the
 * reader.
 */
const createList = (offset: number) => {
  const scrollToOffset = vi.fn();
  const others = {
    isReturning: false,
    scrollToKey: () => true,
    scrollWithGrowth: () => {},
  };
  return { current: { offset, offsetNow: offset, scrollToOffset, ...others } };
};

test('an own message takes the reader to it when it is sent, not while it waits', async () => {
  // Nothing here reports a new content height, so the scroll comes from the hook's timer, which
  // `runAllTimers` sets off.
  vi.useFakeTimers();
  const list = createList(FAR_UP);
  const goes = () => {
    vi.runAllTimers();
    const { calls } = list.current.scrollToOffset.mock;
    // `splice(0)` also empties the record, so each step sees its own calls alone.
    return calls.splice(0).length > 0;
  };
  const other: Message = { id: 10, date: 1 };
  const own: Message = { id: -1, clientId: 'a', date: 2, pending: true };
  const { render } = await renderHook(createStore(), useRevealOnInsert, list, {
    count: 50,
    newest: other,
  });
  // The steps build on each other, as the hook remembers the last count and newest key. The first
  // render, with 50, sets both and reveals nothing. Later an own message reveals again just when
  // its key is new, as with client id `b`.
  const steps: [what: string, count: number, newest: Message, isRevealed: boolean][] = [
    ['sent', 51, own, true],
    ['an older page', 101, own, false],
    ['somebody else writes before it', 102, own, false],
    ['it fails and is tried again', 102, { ...own, failed: true, pending: false }, false],
    ['another one', 103, { ...own, id: -2, clientId: 'b' }, true],
  ];
  for (const [what, count, newest, isRevealed] of steps) {
    await render(list, { count, newest });
    expect(goes(), what).toBe(isRevealed);
  }
  vi.useRealTimers();
});

test('a delete confirmed near the newest message ends there, one that was refused nowhere', async () => {
  const list = createList(100);
  const { result, render } = await renderHook(createStore(), useSettleAfterDelete, list, 50);
  const goes = async (count: number) => {
    await render(list, count);
    return list.current.scrollToOffset.mock.calls.splice(0).length > 0;
  };
  // Keeps 100, where the delete was confirmed. The reader is at 3000 by the time the row goes, yet
  // 100 decides.
  result.current.rememberOffset();
  list.current.offset = FAR_UP;
  // A second one doesn't change where the first began.
  result.current.rememberOffset();
  expect(await goes(49)).toBe(true);
  // The first deletion used up the remembered offset, so this one goes by the present 3000.
  expect(await goes(48)).toBe(false);

  list.current.offset = 100;
  result.current.rememberOffset();
  // Once forgotten, the 100 no longer counts, and a later deletion is judged by where the list is
  // then.
  result.current.forgetOffset();
  list.current.offset = FAR_UP;
  expect(await goes(47)).toBe(false);
});
