// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import type * as phone from './useHeldPlace';
import { renderHook } from '../../../test/renderHook';

const keyOf = (key: string) => key;

// With c and d on the screen at 2 and 3, "dabce" moves c by 1 and d by 3: held. In "abde" c isn't
// found, so its way is |-1 - 2| = 3 against 1 for d: not held.
test.each([
  ['a chat from below moves to the top', 'eabcd', true],
  ['the first row on the screen moves to the top', 'cabde', false],
  ['the second one moves to the top', 'dabce', true],
  ['a chat above is deleted', 'acde', true],
  ['the first one on the screen is deleted', 'abde', false],
])('%s', async (_, after, isHeld) => {
  // The extension picks the phone's hook, not the browser's.
  const { useHeldPlace } = await vi.importActual<typeof phone>('./useHeldPlace.ts');
  const { result, render } = await renderHook(
    createStore(),
    useHeldPlace<string>,
    [...'abcde'],
    keyOf,
    false,
  );
  const look = (...keys: string[]) => {
    const viewableItems = keys.map((key) => ({
      key,
      index: 'abcde'.indexOf(key),
      item: key,
      isViewable: true,
    }));
    return act(async () => result.current.onViewableItemsChanged?.({ viewableItems, changed: [] }));
  };
  await look('a', 'b');
  // The first row has index 0, which counts as not scrolled.
  expect(result.current.maintainVisibleContentPosition).toBeUndefined();
  await look('c', 'd');
  expect(result.current.maintainVisibleContentPosition).toBeDefined();
  // No new report of visible rows comes before this, so the old indexes meet the new order.
  await render([...after], keyOf, false);
  expect(!!result.current.maintainVisibleContentPosition).toBe(isHeld);
});
