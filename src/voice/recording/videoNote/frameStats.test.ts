/*
 * Checks which frame intervals are counted and when a take gets no summary.
 */
import { accumulateFrame, emptyFrameStats, summarizeFrameStats } from './frameStats';

const statsOf = (intervals: number[]) => intervals.reduce(accumulateFrame, emptyFrameStats());

test('a take is summed up by the time between its frames, pauses of the app aside', () => {
  // NaN, 0, -5 and 1200 are left out; the other five add up to 219 ms, or 43.8 on average.
  const stats = statsOf([16, 17, 50, NaN, 16, 0, -5, 1200, 120]);
  const summary = { takeMs: 1500, frames: 5, avgMs: 43.8, maxMs: 120, minMs: 16 };
  expect(summarizeFrameStats(stats, 1500.4)).toEqual({ ...summary, over33: 2, over100: 1 });
  // The limits themselves: 33 and 100 aren't over, and 1000 still counts.
  expect(statsOf([33, 100, 1000])).toMatchObject({ frames: 3, over33: 2, over100: 1 });
});

test('a short take or a few frames say nothing', () => {
  expect(summarizeFrameStats(statsOf([16, 16, 16, 16, 16]), 900)).toBeNull();
  expect(summarizeFrameStats(statsOf([16, 16, 16, 16]), 1500)).toBeNull();
});
