import { grownDiameter, growScroll } from './growth';

test.each([
  ['the share of the window', { headerBottom: 100, composerTop: 700 }, 320],
  ['the height that is free', { headerBottom: 100, composerTop: 324 }, 200],
  ['nothing where the bars overlap', { headerBottom: 100, composerTop: 90 }, 0],
])('a grown circle takes %s', (_, bounds, diameter) => {
  expect(grownDiameter({ width: 400 }, bounds, 0.8, 720, 12)).toBe(diameter);
});

const bounds = { headerBottom: 100, composerTop: 700 };
const growth = { bounds, scrollOffset: 250, margin: 12, grown: 320 };

test.each([
  ['one half hidden below takes the list to its newest end', 501, true, 'C', -250],
  ['the newest grows where it is', 500, true, 'B', undefined],
  // Its bottom edge ends at 560, half the circle below the middle of the band.
  ['any other comes to the middle', 200, false, 'A', 160],
])('%s', (_, y, isLastRow, plan, scrollDelta) => {
  expect(growScroll({ ...growth, row: { y, height: 200 }, isLastRow })).toEqual(
    scrollDelta === undefined ? { plan } : { plan, scrollDelta },
  );
});
