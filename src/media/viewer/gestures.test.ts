/*
 * Checks the arithmetic behind the viewer's gestures with plain numbers, so no gesture or
 * animation has to run.
 */
import { draggedBy, draggedLook, shouldDismissMedia } from './dismiss';
import { isZoomed, pinchedScale, withinPage } from './zoom';

// A limit itself doesn't count as passed. The distance needed is 22% of the height but at least
// 100: a window of 400 gives 88, so 100 holds, and one of 800 gives 176.
test.each([
  [0, 5000, 800, false],
  [1, 1001, 800, true],
  [1, 1000, 800, false],
  [100, 0, 400, false],
  [101, 0, 400, true],
  [176, 0, 800, false],
  [177, 0, 800, true],
  [500, -401, 800, false],
  [500, -400, 800, true],
])('a drag of %d px at %d px/s in a window of %d px closes: %s', (dy, vy, height, closes) => {
  expect(shouldDismissMedia(dy, vy, height)).toBe(closes);
});

test('the page hardly follows upwards, and shrinks and fades down to a limit', () => {
  expect([draggedBy(100), draggedBy(-100)]).toEqual([100, -15]);
  // 480 is 0.6 of 800, where the backdrop is already at its faintest while the page still shrinks:
  // 1 - 0.15 * 0.6 = 0.91.
  const looks = [0, 480, -800, 2000].map((dragY) => draggedLook(dragY, 800));
  expect(looks.map(({ scale }) => scale)).toEqual([1, expect.closeTo(0.91), 0.85, 0.85]);
  expect(looks.map(({ backdrop }) => backdrop)).toEqual([
    1,
    ...Array(3).fill(expect.closeTo(0.15)),
  ]);
});

test.each([
  [1, 0.5, 0.8, false],
  [1, 1.01, 1.01, false],
  [1, 1.5, 1.5, true],
  [2, 2, 3, true],
])(
  'a photo at %d that is pinched by %d stands at %d; zoomed: %s',
  (from, factor, scale, zoomed) => {
    expect(pinchedScale(from, factor)).toBe(scale);
    expect(isZoomed(scale)).toBe(zoomed);
  },
);

test('an enlarged photo keeps to its page', () => {
  // At scale 2 the limit is (2 - 1) * 400 / 2 = 200 either way.
  const places = [300, -300, 150].map((x) => withinPage(x, 2, 400));
  expect(places).toEqual([200, -200, 150]);
  expect(withinPage(50, 1, 400)).toBe(0);
});
