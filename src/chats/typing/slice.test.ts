/*
 * Runs the typing reducer by hand at chosen times and follows the next expiry through the
 * selector, so that no store is needed.
 */
import type { RootState } from '@/store/types';

import { selectNextTypingExpiry } from './selectors';
import { typingActions, typingReducer, type TypingState } from './slice';

beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

test('a mark lives four seconds after the last report', () => {
  let typing: TypingState = typingReducer(undefined, { type: 'start' });
  const at = (time: number, action: Parameters<typeof typingReducer>[1]) => {
    vi.setSystemTime(time);
    typing = typingReducer(typing, action);
    return selectNextTypingExpiry({ typing } as RootState);
  };
  const anna = { chatKey: 'group:1', userId: 5 } as const;
  const boris = { chatKey: 'group:1', userId: 6 } as const;

  expect(at(0, typingActions.setTyping(anna))).toBe(4000);
  expect(at(1000, typingActions.setTyping(boris))).toBe(4000);
  // The new report moves user 5 from 4000 to 7000, which leaves user 6 with 5000 as the earliest.
  expect(at(3000, typingActions.setTyping(anna))).toBe(5000);
  // A mark that expires exactly at the given time goes too.
  expect(at(5000, typingActions.prune(5000))).toBe(7000);
  expect(typing.byChat).toEqual({ 'group:1': { 5: 7000 } });

  const before = typing;
  at(5000, typingActions.clearTyping(boris));
  // Clearing a mark that is already gone must keep the same state object, so that selectors do not
  // recalculate.
  expect(typing).toBe(before);
  expect(at(5000, typingActions.clearTyping(anna))).toBeNull();
  expect(typing.byChat).toEqual({});
});
