/*
 * Checks the field's height limits and the gap under the composer.
 */
import { composerBottomPad, composerInputMetrics } from './metrics';

// On the screen 100 high, 35 per cent would be 35, less than the least height, so 40 stands.
test.each([
  [1, 800, { lineHeight: 20, minH: 40, maxH: 104 }],
  [1.5, 400, { lineHeight: 30, minH: 50, maxH: 140 }],
  [1, 100, { lineHeight: 20, minH: 40, maxH: 40 }],
])('the field at text scale %d on a screen %d high', (scale, height, expected) =>
  expect(composerInputMetrics(scale, height)).toEqual(expected),
);

test.each([
  [0, 32],
  [0.5, 20],
  [1, 8],
  [1.2, 8],
])('the gap with the keyboard at %d', (progress, gap) =>
  expect(composerBottomPad(8, 24, progress)).toBe(gap),
);
