// @vitest-environment jsdom
import { act } from 'react';

import { createStore } from '@/store/store';

import { useJumpToLatest } from './useJumpToLatest';
import { renderHook } from '../../../test/renderHook';

test('the button counts what came after it appeared', async () => {
  const { result, render } = await renderHook(createStore(), useJumpToLatest, [3, 5, -1]);
  const { onScroll } = result.current;
  const scroll = (offset: number) => act(async () => onScroll(offset));
  // 399 and 400 stand on either side of the distance at which the button appears.
  await scroll(399);
  expect(result.current).toMatchObject({ visible: false, count: 0 });

  await scroll(400);
  // The button appeared when 5 was the newest positive id, so 7 and 9 count and the negative one
  // does not.
  await render([3, 5, -1, 7, 9]);
  expect(result.current).toEqual({ visible: true, count: 2, onScroll });
  // Older ones that load meanwhile, and more scrolling, change nothing.
  await scroll(9000);
  // 1 and 2 are below the remembered 5, and scrolling on while the button shows does not move that
  // mark.
  await render([1, 2, 3, 5, -1, 7, 9]);
  expect(result.current.count).toBe(2);

  await scroll(0);
  expect(result.current).toMatchObject({ visible: false, count: 0 });
  // Hiding dropped the old mark. The new one is 9, and nothing is newer than that.
  await scroll(500);
  expect(result.current).toMatchObject({ visible: true, count: 0 });
});

test('a chat without a confirmed message has nothing to count from', async () => {
  const { result, render } = await renderHook(createStore(), useJumpToLatest, [-1]);
  await act(async () => result.current.onScroll(500));
  // The mark was null when the button appeared, so even the 4 that arrives now is not counted.
  await render([-1, 4]);
  expect(result.current).toMatchObject({ visible: true, count: 0 });
});
