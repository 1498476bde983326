/*
 * Checks how a trim window is fitted into its clip and which waveform bars it keeps.
 */
import { clampTrimWindow, isFullClip, sliceWaveform } from './trimming';

// In the first row 300 and 100 become 100 to 300; that is too short, so the end moves to 600.
test.each([
  ['swapped, then widened', [300, 100], 1000, [100, 600]],
  ['widened at the end', [900, 950], 1000, [500, 1000]],
  ['of a clip shorter than a window', [0, 200], 300, [0, 300]],
  ['unknown', [NaN, NaN], 1000, [0, 1000]],
  ['wider than the clip', [-50, 2000], 1000, [0, 1000]],
  ['of a clip without a length', [100, 200], NaN, [0, 0]],
] as const)('a window %s', (_, [start, end], durationMs, [startMs, endMs]) =>
  expect(clampTrimWindow(start, end, durationMs)).toEqual({ startMs, endMs }),
);

test('the waveform is cut with its clip', () => {
  const bars = Array.from({ length: 100 }, (_, i) => i);
  expect(sliceWaveform(bars, 2500, 7500, 10_000)).toEqual(bars.slice(25, 75));
  // 10 ms cover a tenth of the first bar, which is kept whole.
  expect(sliceWaveform(bars, 0, 10, 10_000)).toEqual([0]);
  expect(sliceWaveform(bars, 0, 10, 0)).toEqual([]);
  expect(isFullClip({ startMs: -50, endMs: 2000 }, 1000)).toBe(true);
  expect(isFullClip({ startMs: 1, endMs: 2000 }, 1000)).toBe(false);
});
