/*
 * Checks where the small call window rests, which corner it goes to when let go, and how far it
 * can be dragged.
 */
import { cornerPosition, nearestCorner, withinArea, type Corner } from './corners';

const PHONE = { width: 390, height: 600, windowWidth: 96, windowHeight: 128, inset: 12 };

// The far corners lie at 390 - 96 - 12 = 282 and 600 - 128 - 12 = 460.
test.each<[Corner, number, number]>([
  ['tl', 12, 12],
  ['tr', 282, 12],
  ['bl', 12, 460],
  ['br', 282, 460],
])('in the corner %s the window lies at %d, %d', (corner, x, y) => {
  expect(cornerPosition(corner, PHONE)).toEqual({ x, y });
  // An area too small for it has one corner.
  const tiny = { ...PHONE, width: 100, height: 100 };
  expect(cornerPosition(corner, tiny)).toEqual({ x: 12, y: 12 });
});

// Halfway between 12 and 282 is 147: a tie there goes to the left, the first corner compared, and
// 148 goes right. Downwards the middle is 236, so 237 is already at the bottom.
test.each<[Corner, number, number]>([
  ['tl', 147, 12],
  ['tr', 148, 12],
  ['bl', 20, 300],
  ['br', 200, 237],
])('a window goes to %s when it is let go at %d, %d', (corner, x, y) => {
  expect(nearestCorner({ x, y }, PHONE)).toBe(corner);
});

test('a dragged window stops before the edges', () => {
  expect(withinArea({ x: -50, y: 900 }, PHONE)).toEqual({ x: 12, y: 460 });
});
