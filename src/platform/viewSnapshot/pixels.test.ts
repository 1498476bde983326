/*
 * Checks the reading of raw snapshots, on small files built from a text header and pixel bytes,
 * and the size limit for captures.
 */
import { parseRawSnapshot, captureSizeOptions } from './pixels';

const file = (header: string, ...pixels: number[]) =>
  Uint8Array.from([...header].map((letter) => letter.charCodeAt(0)).concat(pixels));

test('a raw snapshot names its size and holds its pixels', () => {
  const pixels = [1, 2, 3, 255, 124, 58, 0, 9];
  const snapshot = parseRawSnapshot(file('2:1|', ...pixels));
  expect({ ...snapshot, data: [...snapshot.data] }).toEqual({ width: 2, height: 1, data: pixels });
});

// The header's 2 by 1 would take 8 bytes; the given 1 by 1 goes before it, so only 4 are kept.
test('one that was made smaller ends where its own pixels do', () => {
  const snapshot = parseRawSnapshot(file('2:1|', 1, 2, 3, 4, 0, 0, 0, 0), { width: 1, height: 1 });
  expect([...snapshot.data]).toEqual([1, 2, 3, 4]);
});

// The first promises 16 bytes and has 4; the others give no size.
test.each(['2:2|', '|', 'PNG', ''])('%j is none', (header) => {
  expect(() => parseRawSnapshot(file(header, 1, 2, 3, 4))).toThrow();
});

// 2048 at ratio 2 is exactly 4096 and still fits.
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
