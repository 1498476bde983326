/*
 * Checks the arithmetic of the swipe and the memory of the double tap as plain functions, without
 * any gesture or view.
 */
import { createDoubleTap } from './doubleTap';
import { isSwipeTriggered, SWIPE_ACTIVATION, swipeOffset, swipeProgress } from './swipe';

test.each([
  [-20, 0, false],
  [12, 0, false],
  [67, 55, false],
  [68, 56, true],
  [84, 72, true],
  [134, 82, true],
])('a finger that goes %i to the left moves the row by %i', (way, offset, replies) => {
  // The first 12 only start the swipe: 134 leaves 122, which gives 72 + 50 * 0.2 = 82.
  const moved = swipeOffset(-way + SWIPE_ACTIVATION);
  expect(moved).toBeCloseTo(offset);
  expect(isSwipeTriggered(moved)).toBe(replies);
  expect(swipeProgress(moved) === 1).toBe(replies);
});

test('two taps count as a double one when they are close in time and place', () => {
  const isSecond = createDoubleTap();
  // In turn: a first tap, its double, a fresh start, 400 ms too late, 75 too far, and a place that
  // compares as false.
  const taps: [at: number, x: number][] = [
    [0, 10],
    [200, 15],
    [300, 15],
    [700, 15],
    [800, 90],
    [900, NaN],
  ];
  const seconds = taps.map(([at, x]) => isSecond({ at, x, y: 5 }));
  expect(seconds).toEqual([false, true, false, false, false, false]);
});
