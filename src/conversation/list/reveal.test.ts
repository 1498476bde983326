/*
 * Checks the decision to go to the newest message as a table, without a list or a store.
 */
import { shouldReveal } from './reveal';

// Columns: the count before, the count now, whether the newest is an own pending one, the offset,
// the answer. 399 and 400 stand on either side of the limit, which itself counts as far.
test.each([
  ['what the chat opens with', null, 50, true, 0, false],
  ['a first page', 0, 50, false, 0, false],
  ['the first own message', 0, 1, true, 0, true],
  ['an own message, however far up one reads', 50, 51, true, 9000, true],
  ['a message for somebody close to the newest', 50, 51, false, 399, true],
  ['a message for somebody who reads further up', 50, 51, false, 400, false],
  ['a deletion', 50, 49, true, 0, false],
  ['an own message that moves to the end', 50, 50, true, 399, true],
  ['the same for somebody who reads further up', 50, 50, true, 400, false],
])('%s', (_, before, count, newestIsOwnPendingSend, scrollOffset, isRevealed) => {
  const observation = { count, newestIsOwnPendingSend, scrollOffset };
  expect(shouldReveal(before, observation)).toBe(isRevealed);
});
