/*
 * Checks sizes around the limit of 4096 pixels: 300 by 3000 at ratio 2 would be 6000 high, so it
 * becomes 410 by 4096.
 */
import { captureSizeOptions } from './captureSize';

it.each([
  ['fits', 400, 1000, 3, undefined],
  ['just fits', 100, 2048, 2, undefined],
  ['is too tall', 300, 3000, 2, { width: 410, height: 4096 }],
  ['is too wide', 8192, 100, 1, { width: 4096, height: 50 }],
  ['has no size yet', 0, 3000, 2, undefined],
  ['has no number for a size', 300, NaN, 2, undefined],
])('a view that %s', (_, width, height, ratio, expected) => {
  expect(captureSizeOptions({ width, height }, ratio)).toEqual(expected);
});
