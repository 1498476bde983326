/*
 * Checks the sheet's gesture arithmetic with plain numbers; nothing is rendered or animated.
 */
import { sheetBackdropOpacity, sheetDragOffset, shouldDismissSheet, slowingDown } from './motion';

// Forty percent of 400 is 160, and the limit itself dismisses. Speed outranks distance: 390 is far
// past it, yet -400 keeps the sheet open.
it.each([
  ['slowly to 40 %', 160, 0, 400, true],
  ['slowly to less', 159, 0, 400, false],
  ['flung down early', 10, 800, 400, true],
  ['flicked back up', 390, -400, 400, false],
  ['above its place', -5, 900, 400, false],
  ['not measured yet', 50, 900, 0, false],
])('a sheet dragged %s', (_, offset, velocity, height, dismissed) => {
  expect(shouldDismissSheet(offset, velocity, height)).toBe(dismissed);
});

it('resists being dragged up', () => {
  expect([sheetDragOffset(30), sheetDragOffset(-100)]).toEqual([30, -15]);
});

// Half open and dragged a quarter: 0.5 * (1 - 100 / 400) = 0.375.
it.each([
  [1, 0, 400, 1],
  [0.5, 100, 400, 0.375],
  [1, 500, 400, 0],
  [1, -50, 400, 1],
  [0.5, 100, 0, 0.5],
])('the backdrop at %d, dragged %d of %d', (progress, drag, height, opacity) => {
  expect(sheetBackdropOpacity(progress, drag, height)).toBe(opacity);
});

// Unclamped, -0.1 would give 1 - 1.1 ** 3, about -0.33.
it('never begins with a step back, when the first frame is older than the start', () => {
  expect([-0.1, 0, 1].map(slowingDown)).toEqual([0, 0, 1]);
});
