/*
 * Checks the transitions of ./playing as plain functions, without rendering anything. A state is
 * built by startPlaying and then fed with walls in a chosen order, because much of the behaviour
 * depends on whose stories come first. Most checks read the id of the story in view, which tells
 * both the author and the place: 23 is Ilya's third.
 */
import type { StoryPost, Wall } from '../types';
import {
  authorHidden,
  authorShown,
  goBack,
  goOn,
  type Playing,
  startPlaying,
  storyAt,
  storyDeleted,
  wallCame,
  wallsWanted,
} from './playing';

const [ANNA, ILYA, VERA] = [1, 2, 3];

const story = (authorId: number, id: number): StoryPost => ({
  ...{ id, authorId, text: '', attachments: [], created: 0, edited: 0, commentCount: 0 },
});

/** Ids name their author: 11, 12 … are Anna's. */
const wall = (userId: number, count: number): Wall => ({
  posts: Array.from({ length: count }, (_, index) => story(userId, userId * 10 + index + 1)),
  notify: false,
});

/**
 * Null means that the author in view is still awaited or that there is nobody in view.
 */
const shown = (playing: Playing) => storyAt(playing, playing.position)?.id ?? null;

const all = { authors: '1,2,3' };

/**
 * Starts at one of the three authors and lets the walls come in the order of the arguments.
 * Authors who are left out stay awaited.
 */
const playedFrom = (start: number, ...counts: [userId: number, count: number][]) =>
  counts.reduce(
    (playing, [userId, count]) => wallCame(playing, userId, wall(userId, count)),
    startPlaying({ ...all, start: String(start) }, ANNA),
  );

// In the first row x and -3 are no ids and the second 5 is a duplicate, which leaves 5 and 7. The
// list in the last row is joined to '5,6' before it is split.
test.each([
  [{ authors: '5, x,-3,7,5' }, [5, 7]],
  [{}, [ANNA]],
  [{ authors: ['5', '6'] }, [5, 6]],
])('%j plays the stories of %j', (params, authors) => {
  expect(startPlaying(params, ANNA)).toMatchObject({ authors, isOver: false });
});

test('somebody who is not among the authors ends it at once', () => {
  expect(startPlaying({ authors: '5', start: '6' }, ANNA).isOver).toBe(true);
});

test('stories are asked for as they come near', () => {
  const playing = startPlaying({ authors: '1,2,3,4', start: '2' }, ANNA);
  // The author in view comes first, then the one before, then the one after. Author 4 is two
  // places away and has to wait.
  expect(wallsWanted(playing)).toEqual([2, 1, 3]);
  const there = [1, 2, 3].reduce((now, id) => wallCame(now, id, wall(id, 1)), playing);
  expect(wallsWanted(there)).toEqual([]);
  // Author 2 has a single story, so one step leads to author 3, whose only neighbour without a
  // wall is 4.
  expect(wallsWanted(goOn(there))).toEqual([4]);
});

test('a linked story is the first one to be shown, or else its author’s first', () => {
  const linked = (post: string) =>
    wallCame(startPlaying({ authors: '1', start: '1', post }, VERA), ANNA, wall(ANNA, 3));
  expect(shown(linked('13'))).toBe(13);
  // Anna has 11 to 13. The id 19 is not among them, so her first story is shown.
  expect(shown(linked('19'))).toBe(11);
});

test('what is on the screen stays there, whatever comes before it', () => {
  const third = goOn(goOn(playedFrom(ILYA, [ILYA, 3])));
  expect(shown(third)).toBe(23);
  expect(shown(wallCame(third, ANNA, wall(ANNA, 4)))).toBe(23);
  // Without stories Anna drops out of the queue and Ilya moves from place 1 to place 0. The
  // position has to move with him.
  expect(shown(wallCame(third, ANNA, wall(ANNA, 0)))).toBe(23);
});

test('a step to somebody whose stories are on their way waits for them', () => {
  const first = playedFrom(ILYA, [ILYA, 1]);
  for (const [step, userId, id] of [
    [goOn, VERA, 31],
    [goBack, ANNA, 13],
  ] as const) {
    // A step on enters at the first story, hence 31, and a step back at the last one, hence 13.
    const waiting = step(first);
    expect([authorShown(waiting), shown(waiting)]).toEqual([userId, null]);
    const other = userId === VERA ? ANNA : VERA;
    const later = wallCame(waiting, other, wall(other, 2));
    // The wall of the other neighbour changes the queue but must not end the waiting.
    expect([authorShown(later), shown(later)]).toEqual([userId, null]);
    expect(shown(wallCame(later, userId, wall(userId, 3)))).toBe(id);
  }
});

test('without stories, an author gives way to the next one, or to the one before', () => {
  const isNext = playedFrom(ILYA, [ANNA, 2], [VERA, 2], [ILYA, 0]);
  expect(shown(isNext)).toBe(31);
  // Nobody comes after Vera, so it falls back to Ilya, and to his first story, as no step back was
  // made.
  expect(shown(playedFrom(VERA, [ANNA, 0], [ILYA, 2], [VERA, 0]))).toBe(21);
  const nobody = playedFrom(ILYA, [ANNA, 0], [VERA, 0], [ILYA, 0]);
  // With all three walls empty nobody is in view, yet it isn't over until the next step.
  expect([authorShown(nobody), nobody.isOver]).toEqual([null, false]);
  expect(goOn(nobody).isOver).toBe(true);
});

test('a step to somebody whose stories are gone leads on, not back to what was just shown', () => {
  const second = goOn(playedFrom(ILYA, [ILYA, 2]));
  expect(shown(wallCame(goOn(second), VERA, wall(VERA, 0)))).toBeNull();
  // Vera was reached by a step on and was the last in the queue. Showing Ilya's 22 again would
  // look like a step back, so it ends.
  expect(wallCame(goOn(second), VERA, wall(VERA, 0)).isOver).toBe(true);

  const onTheWayBack = goBack(playedFrom(VERA, [VERA, 2]));
  const further = wallCame(onTheWayBack, ILYA, wall(ILYA, 0));
  // The step back passes over Ilya and goes on waiting for Anna, still meant to enter at her last
  // story.
  expect(authorShown(further)).toBe(ANNA);
  expect(shown(wallCame(further, ANNA, wall(ANNA, 3)))).toBe(13);
  // With Anna gone too there is nothing further back, and Vera, now alone in the queue, is shown
  // from her start.
  expect(shown(wallCame(further, ANNA, wall(ANNA, 0)))).toBe(31);
});

test('a deleted story makes room for the next one, unless the user has gone on', () => {
  const first = playedFrom(ANNA, [ANNA, 3], [ILYA, 1]);
  const deleted = storyDeleted(first, story(ANNA, 11));
  expect(shown(deleted)).toBe(12);
  // Here 13 is in view when 11 goes. Its place shifts from 2 to 1, but the story stays.
  expect(shown(storyDeleted(goOn(goOn(first)), story(ANNA, 11)))).toBe(13);
  // An answer that was asked for earlier doesn't bring it back.
  expect(wallCame(deleted, ANNA, wall(ANNA, 3))).toBe(deleted);

  const own = wallCame(startPlaying({}, ANNA), ANNA, wall(ANNA, 1));
  // The only story of the only author leaves nothing to move to.
  expect(storyDeleted(own, story(ANNA, 11)).isOver).toBe(true);
});

test('hiding an author ends it only while they are on the screen', () => {
  const first = playedFrom(ANNA, [ANNA, 1], [ILYA, 2]);
  expect(authorHidden(first, ANNA).isOver).toBe(true);
  // Ilya is in view by now, so hiding Anna merely empties her wall.
  const later = authorHidden(goOn(first), ANNA);
  expect([shown(later), later.isOver]).toEqual([21, false]);
});
