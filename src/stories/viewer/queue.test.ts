/*
 * Checks the walk through several authors' stories, and what happens to a position when stories
 * vanish. Queues are built from mere counts per user, and ids tell user and place, so an expected
 * result can be read off the numbers. Steps are reduced to a pair of author and post, to 'close',
 * or to null where nothing moves.
 */
import {
  buildQueue,
  flatIndex,
  nextPost,
  positionAfterRemoval,
  positionAt,
  prevPost,
  reanchorPosition,
  startAt,
  startAtPost,
  type StoryStep,
} from './queue';

/** Story 21 is the first of user 2. */
const queueOf = (lengths: Record<number, number>) =>
  buildQueue(
    Object.entries(lengths).map(([userId, length]) => ({
      userId: Number(userId),
      postIds: Array.from({ length }, (_, i) => Number(userId) * 10 + i + 1),
    })),
  );

/**
 * Nine stories: 11 to 13, 21 and 22, 31 to 34. Positions count from 0, so user 3 is author 2.
 */
const queue = queueOf({ 1: 3, 2: 2, 3: 4 });
const at = (author: number, post: number) => ({ author, post });
const placeIn = (step: StoryStep | null) =>
  step?.type === 'move' ? [step.position.author, step.position.post] : (step?.type ?? null);

test('steps lead through all stories and back, and only forward out of them', () => {
  const seen = [at(0, 0)];
  for (let step = nextPost(queue, seen[0]); step.type === 'move';) {
    seen.push(step.position);
    step = nextPost(queue, step.position);
  }
  // Position and flat index must undo each other, as the viewer's neighbours are found by index.
  expect(seen).toEqual(seen.map((_, index) => positionAt(queue, index)));
  expect(seen.map((position) => flatIndex(queue, position))).toEqual([...Array(9).keys()]);
  const back = seen.map((position) => placeIn(prevPost(queue, position)));
  // From the first story, back leads to itself; from any other, to the one before.
  expect(back).toEqual([[0, 0], ...seen.slice(0, -1).map(({ author, post }) => [author, post])]);
});

test.each([
  ['after the last', positionAt(queue, 9)],
  ['before the first', positionAt(queue, -1)],
  ['an author without stories', buildQueue([{ userId: 7, postIds: [] }])[0] ?? null],
])('there is nothing: %s', (_, found) => {
  expect(found).toBe(null);
});

test('a position that is no longer there closes', () => {
  // User 2 has two stories, so place 2 is one too far.
  const gone = at(1, 2);
  expect([nextPost(queue, gone), prevPost(queue, gone)].map(placeIn)).toEqual(['close', 'close']);
  expect(flatIndex(queue, gone)).toBe(-1);
});

// Starts take user ids, not places: user 2 is at 1. The unknown story 99 falls back to the first
// of user 3.
test.each([
  [startAt(queue, 2), [1, 0]],
  [startAt(queue, 9), 'close'],
  [startAtPost(queue, 3, 33), [2, 2]],
  [startAtPost(queue, 3, 99), [2, 0]],
  [startAtPost(queue, 9, 33), 'close'],
])('case %#: a start leads to the story, or to its author', (step, place) => {
  expect(placeIn(step)).toEqual(place);
});

// The queue is already without the story, and the position is where it was. At place 2 of an
// author with two left, the step goes to place 1.
test.each([
  ['the next one takes its place', { 1: 2, 2: 2 }, at(0, 1), [0, 1]],
  ['the last one goes back by one', { 1: 2, 2: 2 }, at(0, 2), [0, 1]],
  ['an only story leads to the next author', { 2: 2, 3: 1 }, at(0, 0), [0, 0]],
  ['that of the last author leads back', { 1: 3, 2: 2 }, at(2, 0), [1, 0]],
  ['nothing is left', {}, at(0, 0), 'close'],
])('after a removal: %s', (_, left, position, place) => {
  expect(placeIn(positionAfterRemoval(queueOf(left), position))).toEqual(place);
});

// Each case starts at author 2, post 2. The anchor is looked for first; only if it is gone does
// the old place count, and that stays if any story is there. An empty queue gives null, not
// 'close'.
test.each([
  ['an author before it has gone', { 2: 2, 3: 4 }, { userId: 3, postId: 33 }, [1, 2]],
  ['it is where it was', { 1: 3, 2: 2, 3: 4 }, { userId: 3, postId: 33 }, null],
  ['it is gone, and there is another', { 1: 3, 2: 2, 4: 4 }, { userId: 3, postId: 33 }, null],
  ['it is gone with its place', { 1: 3, 2: 2 }, { userId: 3, postId: 33 }, [1, 0]],
  ['nothing was shown yet', { 1: 3, 2: 2, 3: 2 }, null, [2, 1]],
  ['all are gone', {}, { userId: 3, postId: 33 }, null],
])('the story in view stays when the queue changes: %s', (_, now, anchor, place) => {
  expect(placeIn(reanchorPosition(queueOf(now), at(2, 2), anchor))).toEqual(place);
});
