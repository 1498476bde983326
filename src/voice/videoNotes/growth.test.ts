/*
 * Checks the circle's size at rest and grown, and how far the list scrolls for it, in one table of
 * results and expected values.
 */
import { bubbleCircleSize, grownDiameter, growScroll } from './growth';

const bounds = { headerBottom: 100, composerTop: 700 };
const grown = (composerTop: number) =>
  grownDiameter({ width: 400 }, { ...bounds, composerTop }, 0.8, 720, 12);
const growing = { bounds, scrollOffset: 250, margin: 12, grown: 320 };
/**
 * For a row at 200 the target centre is 400 and its own is 300; growing from 200 to 320 lifts it
 * by 60 more, which makes 160.
 */
const scroll = (y: number, isLastRow: boolean) =>
  growScroll({ ...growing, row: { y, height: 200 }, isLastRow });

// The two rows at 500 and 501 hold the strict comparison with the composer's top.
test.each<[string, unknown, unknown]>([
  ['at rest, a share of the width', bubbleCircleSize(400, 0.55, 300), 220],
  ['at rest on a tablet', bubbleCircleSize(600, 0.55, 300), 300],
  ['grown, a larger share', grown(700), 320],
  ['grown, no more than the free height', grown(324), 200],
  ['grown, nothing where the bars overlap', grown(90), 0],

  ['the newest, half hidden, takes the list to its end', scroll(501, true), -250],
  ['the newest grows where it is', scroll(500, true), null],
  // Its bottom edge ends at 560, half the circle below the middle of the band.
  ['any other comes to the middle', scroll(200, false), 160],
  ['any other, half hidden, comes to the middle, too', scroll(600, false), -240],
])('%s', (_, actual, expected) => expect(actual).toEqual(expected));
