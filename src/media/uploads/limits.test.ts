/*
 * Checks the size limit of each kind to the byte, and how much room is left for staging.
 */
import { checkAssetSize, editCapacity, stagingRoom } from './limits';

const MB = 1024 * 1024;

test.each([
  ['image', 10],
  ['video', 200],
  ['audio', 125],
  ['videoNote', 125],
] as const)('%s: up to %i MB', (kind, limit) => {
  expect(checkAssetSize({ kind })).toBeNull();
  expect(checkAssetSize({ kind, size: limit * MB })).toBeNull();
  expect(checkAssetSize({ kind, size: limit * MB + 1 })).toBe(
    `Файл слишком большой (максимум ${limit} МБ)`,
  );
});

test('an edited message holds fewer media than a composer', () => {
  expect([stagingRoom(100), stagingRoom(97)]).toEqual([0, 3]);
  // The cap here is 10 instead of 100: 10 - 7 leaves 3, and 12 gives 0, not -2.
  expect([7, 12].map((staged) => stagingRoom(staged, editCapacity()))).toEqual([3, 0]);
});
