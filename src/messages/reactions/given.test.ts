/*
 * Checks which reactions of a message are shown and in what order, which are the user's own, and
 * who may react.
 */
import { canReactTo } from './available';
import { activeReactions, orderOf, ownReactions } from './given';

// Love leads with 5; sad and like tie at 2, and the order names sad. Party is no known key and lol
// has 0, so both drop out. An order that is no list leaves that of REACTIONS.
test.each([
  [{ like: 2, sad: 2, love: 5, lol: 0, party: 9 }, ['sad', 'party', 'sad'], 'love sad like'],
  [{ like: 1, dislike: 1 }, undefined, 'like dislike'],
  [{ like: 1, dislike: 1 }, 'dislike', 'like dislike'],
  [undefined, ['like'], ''],
])('the most frequent reaction of %j stands first, then the order %j', (counts, order, keys) => {
  const shown = activeReactions(counts as Record<string, number>, order);
  expect(shown.map(({ key }) => key).join(' ')).toBe(keys);
});

// An empty list is final, but ['', 5] holds nothing usable and gives way to the single reaction.
test.each([
  [{ userReactions: [], userReaction: 'like' }, []],
  [{ userReactions: ['', 5], userReaction: 'sad' }, ['sad']],
  [{ userReactions: ['like', ''] }, ['like']],
  [{ userReaction: 'love' }, ['love']],
  [{ userReaction: null }, []],
])('%j has the own reactions %j', (record, keys) => {
  expect(ownReactions(record as never)).toEqual(keys);
});

test('an order from the server keeps its texts', () => {
  expect(orderOf(['sad', 1, 'like'])).toEqual(['sad', 'like']);
  expect(orderOf({ 0: 'sad' })).toBeUndefined();
});

// The sender 0 passes: only a missing one is refused.
test.each([
  [{}, 1, true],
  [{ id: -5 }, 1, false],
  [{ deletedAt: 9 }, 1, false],
  [{ from: null }, 1, false],
  [{}, null, false],
])('a message with %j takes reactions of user %s: %s', (fields, me, expected) => {
  expect(canReactTo({ id: 5, from: 0, ...fields }, me)).toBe(expected);
});
