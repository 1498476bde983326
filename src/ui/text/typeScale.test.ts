/*
 * Pins the rounding, the cap on enlargement and the check of stored levels, using the real theme
 * sizes.
 */
import { expect, it } from 'vitest';

import { theme } from '../theme';
import { isTextSizeLevel, maxOsMultiplier, scaleTypeScale } from './typeScale';

it('sizes grow by the factor and are rounded, halves upwards', () => {
  const { size, sizeExpanded } = theme.font;
  // Factor 1 returns the same object, not a copy.
  expect(scaleTypeScale(size, 1)).toBe(size);
  // 17 * 1.15 = 19.55 becomes 20; below, 15 * 1.3 = 19.5 also becomes 20.
  expect(scaleTypeScale(size, 1.15)).toMatchObject({ body: 20, h: 23 });
  expect(scaleTypeScale(sizeExpanded, 1.3)).toMatchObject({ caption: 14, title: 20 });
});

it("leaves the phone's font scale what remains of 1.7, but never shrinks a text", () => {
  expect(maxOsMultiplier(1)).toBe(1.7);
  expect(maxOsMultiplier(1.3)).toBeCloseTo(1.308, 3);
  // 1.7 / 2 is 0.85, raised to 1.
  expect(maxOsMultiplier(2)).toBe(1);
});

// `toString` is inherited by the table, not its own key, so it is refused.
it('knows the levels from other stored texts', () => {
  expect(['normal', 'xlarge', '', 'toString', null].map(isTextSizeLevel)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});
