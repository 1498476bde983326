import { draggedTo, restingRow, rowAt } from './wheel';

test.each([
  [0, 0, 0],
  [19.9, 0, 0],
  [20, 0, 1],
  [-300, 0, 0],
  [9999, 0, 23],
  // A slow finger leaves the wheel on the nearest row, a fast one lets it roll on, never past its end.
  [410, 40, 10],
  [410, 1000, 15],
  [410, -9000, 0],
])('a wheel at %d with the speed %d comes to rest on row %d', (offset, velocity, row) => {
  expect(restingRow(offset, velocity, 24)).toBe(row);
  if (!velocity) expect(rowAt(offset, 24)).toBe(row);
});

test('a wheel gives way past its ends, but less and less follows the finger', () => {
  expect(draggedTo(500, 24)).toBe(500);
  expect(draggedTo(-40, 24)).toBeGreaterThan(-20);
  expect(draggedTo(23 * 40 + 40, 24)).toBeLessThan(23 * 40 + 20);
});
