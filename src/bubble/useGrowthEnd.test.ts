// @vitest-environment jsdom
import { createStore } from '@/store/store';

import { useGrowthEnd } from './useGrowthEnd';
import { renderHook } from '../../test/renderHook';

const box = { x: 0, y: 0, width: 9, height: 9 };

// Unmounting stands for the note going away.
it('ends the growth of a video note that goes away while it is grown, and only then', async () => {
  const onPlayEnd = vi.fn();
  // Both halves share this mock, so its calls add up.
  const growth = { onPlayStart() {}, onPlayEnd };
  const grown = await renderHook(createStore(), useGrowthEnd, growth);
  grown.result.current.onPlayStart(box, true);
  await grown.unmount();
  expect(onPlayEnd).toHaveBeenCalledTimes(1);

  const shrunk = await renderHook(createStore(), useGrowthEnd, growth);
  shrunk.result.current.onPlayStart(box, true);
  shrunk.result.current.onPlayEnd();
  await shrunk.unmount();
  // One call from the first half and one from the explicit end; the second unmount adds none, as
  // the flag was cleared.
  expect(onPlayEnd).toHaveBeenCalledTimes(2);
});
