/*
 * Checks the rounding to whole lines and the point from which content counts as too high.
 */
import { expect, it } from 'vitest';

import { clampState, snapToLines } from './clamp';

// 120 holds five lines of 22, so 110; a line of 200 still gets its one line.
it.each([
  [120, undefined, 120],
  [120, 22, 110],
  [120, 200, 200],
])('a height of %d with lines of %o cuts at %d', (height, lineHeight, cut) =>
  expect(snapToLines(height, lineHeight)).toBe(cut),
);

// 128 exceeds 120 by exactly the slop of 8 and passes; 129 doesn't.
it.each([
  ['not measured yet', null, false, false, false],
  ['just within the slop', 128, false, false, false],
  ['too high', 129, false, true, true],
  ['too high, but expanded', 129, true, false, true],
])('%s', (_, natural, expanded, clamped, toggle) =>
  expect(clampState(natural, 120, expanded)).toEqual({ clamped, toggle }),
);
