/*
 * Checks how one list of authors becomes both the full row and the short stack, and when the stack
 * shows.
 */
import { buildTiles, showsStack, stackHasUnseen, stackTiles } from './tiles';

const author = (userId: number, hasUnseen = true, count = 1) => ({ userId, hasUnseen, count });
const OTHERS = [2, 3, 4, 5].map((userId) => author(userId));

// After the authors and the user's id come the expected row, stack and unseen mark. User 1 without
// stories still leads the row, but is filtered out before the stack is cut to three, hence 2 3 4.
test.each([
  ['nobody has any', [], 1, '1', '', false],
  ['only the user has some', [author(1, true, 3)], 1, '1', '1', false],
  [
    'the user is among the others',
    [author(2), author(1), author(3, false)],
    1,
    '1 2 3',
    '1 2 3',
    true,
  ],
  ['the user has none', OTHERS, 1, '1 2 3 4 5', '2 3 4', true],
  ['nobody is signed in', [author(2, false)], null, '2', '2', false],
])('%s', (_, authors, userId, row, stack, hasUnseen) => {
  const tiles = buildTiles(authors, userId);
  const idsOf = (some: { userId: number }[]) => some.map((tile) => tile.userId).join(' ');
  expect(idsOf(tiles)).toBe(row);
  expect(tiles.filter(({ mine }) => mine)).toHaveLength(userId === null ? 0 : 1);
  expect(idsOf(stackTiles(tiles))).toBe(stack);
  expect(stackHasUnseen(tiles)).toBe(hasUnseen);
  expect([showsStack(tiles, false), showsStack(tiles, true)]).toEqual([stack !== '', false]);
});
