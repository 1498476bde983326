/*
 * Checks the shift from closed (228 + 0 = 228) to open (228 - 228 = 0), with overshoot clamped
 * either way.
 */
import { rowActionsPanelShift } from './rowActionsPanelShift';

test.each([
  ['at rest', 0, 228, 228],
  ['on its way', -100, 228, 128],
  ['open', -228, 228, 0],
  ['further than it goes', -300, 228, 0],
  ['dragged the other way', 20, 228, 228],
  ['before it has a width', -50, 0, 0],
])('%s', (_, translation, width, shift) => {
  expect(rowActionsPanelShift(translation, width)).toBe(shift);
});
