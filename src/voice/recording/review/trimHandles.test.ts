/*
 * Checks that the touch areas of two trim handles never overlap, even at the shortest window.
 */
import { dragHandle, giveWay, HANDLE_HALF, minWindow } from './trimHandles';

test('however close they are, a finger can take either handle', () => {
  const width = 240;
  // 500 / 300000 is a 600th of the take, only 0.4 of the 240 wide track.
  const least = minWindow(300_000);
  for (const end of [least, 0.3, 1]) {
    const start = dragHandle('start', 0, 1, end, least);
    expect(start).toBeCloseTo(end - least);
    const gap = (end - start) * width;
    const rightOfStart = start * width + HANDLE_HALF + giveWay('start', gap);
    const leftOfEnd = end * width - HANDLE_HALF + giveWay('end', gap);
    expect(rightOfStart).toBeLessThanOrEqual(leftOfEnd + 1e-9);
  }
  expect(giveWay('end', 2 * HANDLE_HALF)).toBe(0);
});
