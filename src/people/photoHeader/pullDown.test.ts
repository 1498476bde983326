// @vitest-environment jsdom
import { headerGeometry, restIntent, snapTarget } from './geometry';
import { createPullDown } from './pullDown';

// On the phone 392 * 1.35 gives a block of 529, and 529 - 340 leaves a range of 189. The low
// window caps the block at 0.75 * 360 = 270, so the photo is 200 wide with 260 on either side in
// the 720 column, and the range, otherwise negative, becomes 1.
test.each([
  ['a phone', { width: 392, height: 800 }, [529, 392, 0, 189]],
  ['a tablet', { width: 1000, height: 700 }, [525, 389, 166, 185]],
  ['a low window', { width: 800, height: 360 }, [270, 200, 260, 1]],
])('the header in the box of %s', (_, box, [blockHeight, photoWidth, inset, range]) => {
  expect(headerGeometry(box, 340, 720)).toEqual({ blockHeight, photoWidth, inset, range });
});

const R = 189;

// Half of 189 is 94.5, so 94 opens and 95 collapses. A null target means that nothing has to move.
test.each([
  [-40, 'open', null],
  [0, 'open', null],
  [90, 'open', 0],
  [94, 'open', 0],
  [95, 'collapsed', R],
  [R, 'collapsed', null],
  [R + 1, 'collapsed', null],
  [R + 2, 'body', null],
  [NaN, 'collapsed', null],
])('let go at %d it is %s and goes to %o', (y, intent, target) => {
  expect([restIntent(y, R), snapTarget(y, R)]).toEqual([intent, target]);
});

/** A scroller with a reader's finger, whose animated scrolls arrive unless something stops them. */
const setUp = (height = 2000) => {
  const moves: string[] = [];
  const scroller = { isStuck: false };
  // Each scroll comes straight back as the new offset, so a glide has arrived before its check
  // runs. While stuck, the move is logged but the offset stays.
  const pull = createPullDown((offset, animated) => {
    moves.push(`${animated ? 'glide' : 'jump'} ${offset}`);
    if (!scroller.isStuck) pull.scroll(offset);
  });
  // The content height is still 0, so this jumps to 189 without counting as placed, and
  // changeContent jumps again. With the default height those are the two moves to drain first.
  pull.follow({ height: 800, range: R });
  pull.changeContent(height);
  return {
    pull,
    scroller,
    /** Since the last time. */
    moves: () => moves.splice(0),
    drag(to: number, speed?: number) {
      pull.begin();
      pull.scroll(to);
      pull.end(to, speed);
    },
  };
};

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());
const pass = (ms: number) => vi.advanceTimersByTime(ms);

// 900 - 800 leaves 100 to scroll, short of the 188 needed, so it retries by frame until the tries
// run out. At 1000 there are 200, and each later change of content costs one jump.
test('it is collapsed at once, tries on until there is enough content, and stays when more comes', () => {
  const { pull, moves } = setUp(900);
  pass(100);
  expect(moves().length).toBeGreaterThan(3);
  pass(5000);
  moves();
  pull.changeContent(1000);
  pass(5000);
  pull.changeContent(5000);
  expect(moves()).toEqual(['jump 189', 'jump 189']);
});

// A speed of 0.05 still counts as standing still and settles at once. The fling is polled every
// 200 ms: 60 and 120 are both news, and only the third poll finds 120 unchanged and settles it to
// 189.
test('let go it goes to the nearer end; a fling first runs out', () => {
  const { pull, moves, drag } = setUp();
  moves();
  drag(90, 0.05);
  expect(moves()).toEqual(['glide 0']);
  // The end of that glide is told, too.
  pull.rest(0);
  pass(2000);
  expect(moves()).toEqual([]);

  drag(20, 1.5);
  pull.scroll(60);
  pass(200);
  pull.scroll(120);
  pass(200);
  expect(moves()).toEqual([]);
  pass(200);
  expect(moves()).toEqual(['glide 189']);

  drag(150, 1.5);
  pull.scroll(40);
  pull.rest(40);
  expect(moves()).toEqual(['glide 0']);
  pass(5000);
  expect(moves()).toEqual([]);
});

// Three corrections follow the glide, 450 ms apart. The fourth jump is the last: towards 0 a plain
// scroll, towards 189 a fresh placement, which the 2000 of content lets succeed at once.
test.each([
  [90, ['glide 0', 'jump 0', 'jump 0', 'jump 0', 'jump 0']],
  [120, ['glide 189', 'jump 189', 'jump 189', 'jump 189', 'jump 189']],
])('from %d it is brought to its end when something holds it up', (from, expected) => {
  const { scroller, moves, drag } = setUp();
  moves();
  scroller.isStuck = true;
  drag(from, 0);
  pass(10_000);
  expect(moves()).toEqual(expected);
});

test('whoever goes on to the content before it has arrived stays there', () => {
  const { pull, moves, drag } = setUp();
  drag(120, 0);
  moves();
  pull.scroll(700);
  pass(5000);
  expect(moves()).toEqual([]);
});

test('turned, it stays as it was: open, collapsed or scrolled on', () => {
  const { pull, moves, drag } = setUp();
  const turned = { height: 400, range: 120 };
  const back = { height: 800, range: R };
  moves();
  pull.follow(turned);
  expect(moves()).toEqual(['jump 120']);
  pull.open();
  pass(500);
  pull.follow(back);
  expect(moves()).toEqual(['glide 0', 'jump 0']);
  drag(R + 2, 0);
  pull.follow(turned);
  pull.changeContent(3000);
  pass(5000);
  expect(moves()).toEqual([]);
  // The content was too short for a moment.
  pull.scroll(35);
  // 35 is less than the range of 189, so the check 450 ms after the resize collapses the header
  // again. At 191 the same check left it alone.
  pull.follow(back);
  pass(500);
  expect(moves()).toEqual(['jump 189']);

  pull.begin();
  pull.follow(turned);
  pull.changeContent(2000);
  expect(moves()).toEqual([]);
});

test('new content leaves alone who drags it, and who has scrolled on by keyboard', () => {
  const { pull, moves } = setUp();
  moves();
  pull.begin();
  pull.changeContent(3000);
  pass(10_000);
  expect(moves()).toEqual([]);
  // That drag never ended.
  pull.changeContent(3100);
  // After 10 000 ms the drag no longer counts, so new content may place the header again.
  expect(moves()).toEqual(['jump 189']);
  pull.scroll(700);
  pull.changeContent(3200);
  expect(moves()).toEqual([]);
});

test('covered on its way to the open photo, it gets there once it is shown again', () => {
  const { pull, scroller, moves } = setUp();
  pull.scroll(100);
  scroller.isStuck = true;
  pull.open();
  pass(10_000);
  moves();
  scroller.isStuck = false;
  pull.changeContent(2000);
  pull.changeContent(2100);
  expect(moves()).toEqual(['jump 0']);
});

// Hiding takes the range off the offset, 689 - 189 = 500, and showing adds it back. The slice
// skips the two jumps of setUp.
test('photos that come and go leave the content below where it is', () => {
  const { pull, moves } = setUp();
  pull.scroll(R + 500);
  pull.follow(null);
  pull.follow({ height: 800, range: R });
  pull.changeContent(3000);
  expect(moves().slice(2)).toEqual(['jump 500', 'jump 689']);
  pull.stop();
  pass(5000);
  expect(moves()).toEqual([]);
});
