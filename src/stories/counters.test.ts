/*
 * Runs `storyCounters` on untidy input: negative and NaN counts are skipped, 2.7 comments become
 * 2, and counters with nothing to count disappear.
 */
import { storyCounters } from './counters';

test.each([
  [
    { like: 2, love: 1, party: 5, sad: -3, lol: NaN },
    'love',
    2.7,
    ['reactions 3 mine', 'comments 2'],
  ],
  [{ like: 1 }, null, -1, ['reactions 1']],
  [null, 'like', Infinity, []],
])('%j with %j and %s comments', (counts, mine, comments, expected) => {
  const shown = storyCounters(counts, mine, comments).map(
    ({ kind, count, mine }) => `${kind} ${count}${mine ? ' mine' : ''}`,
  );
  expect(shown).toEqual(expected);
});
