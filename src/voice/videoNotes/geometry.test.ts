/*
 * Checks the sums behind video notes in one table: the bubble's growth and scrolling, touches on
 * the ring, and the times and sizes of capture. Each row holds a label, a result and what it
 * should be. The results are worked out while the table is built, so a call that throws stops the
 * whole file and not just its row.
 */
import {
  captureCircleSize,
  filmstripTimesMs,
  formatCaptureElapsed,
  scrubTimeMs,
  shouldPublishElapsed,
} from './captureRules';
import { bubbleCircleSize, grownDiameter, growScroll } from './growth';
import { isOnRing, ringProgressAt, ringTimeSec, stepProgress } from './ringTouch';

/**
 * A free band 600 high with its middle at 400.
 */
const bounds = { headerBottom: 100, composerTop: 700 };
/**
 * The share is 320 and the free width 376, so of these cases only the composer's position changes
 * the outcome: at 324 there remain 324 - 100 - 24 = 200.
 */
const grown = (composerTop: number) =>
  grownDiameter({ width: 400 }, { ...bounds, composerTop }, 0.8, 720, 12);
/**
 * The grown size is the one that the full band allows, 320.
 */
const growing = { bounds, scrollOffset: 250, margin: 12, grown: 320 };
/**
 * A row 200 high that starts at 500 ends exactly at the composer and counts as seen; at 501 it is
 * hidden.
 */
const scroll = (y: number, isLastRow: boolean) =>
  growScroll({ ...growing, row: { y, height: 200 }, isLastRow });

// Many rows sit right on a limit, where a changed comparison would show. The three filmstrip
// frames are the middles of equal thirds of 7000 ms, and a width of 3.9 still gives three. The
// clock publishes at 2500 without a new second because that is the limit.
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

  ['the middle is no part of the ring', isOnRing(110, 110, 220), false],
  ['the ring begins a band inside the edge', isOnRing(28, 110, 220), true],
  ['a step further in it ends', isOnRing(29, 110, 220), false],
  ['nothing has no ring', isOnRing(0, 0, 0), false],
  ['12 o’clock', ringProgressAt(100, 0, 200), 0],
  ['3 o’clock', ringProgressAt(200, 100, 200), 0.25],
  ['9 o’clock', ringProgressAt(0, 100, 200), 0.75],
  ['the centre', ringProgressAt(100, 100, 200), 0],
  ['over 12 o’clock it stays at the end', stepProgress(0.95, 0.02), 1],
  ['backwards, at the start', stepProgress(0.03, 0.97), 0],
  ['until the finger is half a turn away', stepProgress(1, 0.5), 0.5],
  ['a time beyond the end', ringTimeSec(1.2, 10), 10],
  ['a time in a clip of unknown length', ringTimeSec(0.5, 0), 0],

  ['the viewfinder', captureCircleSize(390), 332],
  ['frames for the filmstrip', filmstripTimesMs(7000, 3.9), [1167, 3500, 5833]],
  ['none of an empty clip', filmstripTimesMs(0, 7), []],
  ['left of the filmstrip', scrubTimeMs(-5, 100, 7000), 0],
  ['right of it', scrubTimeMs(200, 100, 7000), 7000],
  ['within a second the clock rests', shouldPublishElapsed(1000, 1900, 60_000), false],
  ['a new second', shouldPublishElapsed(900, 1000, 60_000), true],
  ['the limit within a second', shouldPublishElapsed(2400, 2500, 2500), true],
  ['a clock', formatCaptureElapsed(61_234), '1:01,23'],
  ['a clock that makes no sense', formatCaptureElapsed(NaN), '0:00,00'],
])('%s', (_, actual, expected) => expect(actual).toEqual(expected));
