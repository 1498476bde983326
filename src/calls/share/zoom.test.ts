/*
 * Checks the zoom arithmetic with a wide screen in a tall area, where the picture fills the width
 * and leaves room above and below. Offsets and points are measured from the middle of the area.
 */
import { expect, test } from 'vitest';

import {
  clampZoom,
  containSize,
  IDENTITY_ZOOM,
  panBounds,
  panBy,
  toggleZoom,
  zoomAt,
  zoomBetween,
  type ZoomState,
} from './zoom';

const screen = { width: 1920, height: 1080 };
const phone = { width: 390, height: 600 };
const unknown = { width: 0, height: 0 };
const zoom = (scale: number, x = 0, y = 0): ZoomState => ({ scale, x, y });

test('a screen is shown whole', () => {
  expect(containSize(screen, phone)).toEqual({ width: 390, height: 219.375 });
  expect(containSize(unknown, phone)).toEqual(phone);
  // A negative side counts as 0, so no negative size reaches the layout.
  expect(containSize(screen, { width: -8, height: 600 })).toEqual({ width: 0, height: 600 });
});

// At scale 2 the picture is 780 by 438.75: (780 - 390) / 2 = 195 sideways, and nothing vertically
// because 438.75 is less than 600.
test.each([
  [2, screen, { x: 195, y: 0 }],
  [4, screen, { x: 585, y: 138.75 }],
  [2, unknown, { x: 195, y: 300 }],
])('enlarged %i times it can be moved to its edges', (scale, source, bounds) =>
  expect(panBounds(zoom(scale), source, phone)).toEqual(bounds),
);

// At scale 3 the height is 658.125, which leaves (658.125 - 600) / 2 = 29.0625. The double tap
// gives 105 - 105 * 2 = -105.
test.each<[string, ZoomState, ZoomState]>([
  ['too far', clampZoom(zoom(3, 500, 500), screen, phone), zoom(3, 390, 29.0625)],
  ['moved unenlarged', panBy(IDENTITY_ZOOM, 50, 50, screen, phone), IDENTITY_ZOOM],
  ['a double tap', toggleZoom(IDENTITY_ZOOM, { x: 105, y: 0 }, screen, phone), zoom(2, -105)],
  ['another one', toggleZoom(zoom(1.01), { x: 105, y: 0 }, screen, phone), IDENTITY_ZOOM],
  ['too large', zoomAt(IDENTITY_ZOOM, { x: 0, y: 0 }, 6, screen, phone), zoom(4)],
  ['too small', zoomAt(zoom(2, 100), { x: 9, y: 9 }, 0.5, screen, phone), IDENTITY_ZOOM],
  // The phone was turned: the picture fills less of the height and more of the width.
  ['turned', clampZoom(zoom(2, -105, 20), screen, { width: 600, height: 390 }), zoom(2, -105, 20)],
])('%s', (_, result, { scale, x, y }) => {
  expect(result.scale).toBe(scale);
  expect(result.x).toBeCloseTo(x, 9);
  expect(result.y).toBeCloseTo(y, 9);
});

test('what two fingers hold stays under them, also when they move', () => {
  const before = zoom(2, 40, 0);
  const from = { x: 50, y: 10 };
  const to = { x: 20, y: 30 };
  const after = zoomBetween(before, from, to, 3.5, screen, phone);
  // Turns a point of the area back into one of the unenlarged picture. Both states give (5, 5)
  // here; the offset afterwards, (2.5, 12.5), is within the bounds, since clamping would shift the
  // held point.
  const heldAt = ({ scale, x, y }: ZoomState, p: { x: number; y: number }) => [
    (p.x - x) / scale,
    (p.y - y) / scale,
  ];
  expect(heldAt(after, to)[0]).toBeCloseTo(heldAt(before, from)[0], 9);
  expect(heldAt(after, to)[1]).toBeCloseTo(heldAt(before, from)[1], 9);
});
