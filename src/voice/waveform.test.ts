/*
 * Checks waveforms from both sources, level readings and raw sound, against bars worked out by
 * hand. The same limits, a hundred bars of 0 to 31, are then tested in the validator, and
 * resampling is tested for more bars, fewer and none.
 */
import {
  buildWaveform,
  buildWaveformFromPcm,
  isValidWaveform,
  type LevelSample,
  resampleWaveform,
} from './waveform';

const every100ms = (levels: number[]): LevelSample[] =>
  levels.map((db, i) => ({ atMs: i * 100, db }));

// Levels of -30, -10 and -20 become 0.4, 0.8 and 0.6; a gain of 1.25 fills the loudest, giving 16,
// 31 and 23. For -40 the gain stops at 3: 0.2 × 3 × 31 rounds to 19.
test.each<[string, LevelSample[], number, number[] | null]>([
  ['three readings', every100ms([-30, -10, -20]), 300, [16, 31, 23]],
  ['a quiet take, which stays lower', every100ms([-40]), 100, [19]],
  [
    'readings that leave a gap',
    [0, 1, 2, 900].map((atMs) => ({ atMs, db: -25 })),
    1000,
    [31, 31, 31, 31],
  ],
  [
    'a reading after the end',
    [
      { atMs: 0, db: -50 },
      { atMs: 500, db: 0 },
    ],
    200,
    [0, 31],
  ],
  ['silence', every100ms([-50, -80, -Infinity, NaN]), 400, null],
  [
    'no readings',
    [
      { atMs: NaN, db: 0 },
      { atMs: -1, db: 0 },
    ],
    400,
    null,
  ],
  ['no length', every100ms([0]), 0, null],
])('%s', (_, samples, durationMs, waveform) => {
  expect(buildWaveform(samples, durationMs)).toEqual(waveform);
});

test('a long take has a hundred bars, which everybody accepts', () => {
  const waveform = buildWaveform(every100ms(Array(3000).fill(-12)), 300_000);
  expect(waveform).toHaveLength(100);
  expect(isValidWaveform(waveform)).toBe(true);
});

// A bar covers 100 ms: 250 ms round up from 2.5 to 3 bars, and 200 bars are cut to 100.
test.each([
  ['a quarter of a second', 0.25, 0.5, 3],
  ['twenty seconds', 20, 0.5, 100],
  ['silence', 1, 0, undefined],
])('the sound itself: %s', (_, seconds, sample, bars) => {
  const samples = new Float32Array(seconds * 8000).fill(sample);
  expect(buildWaveformFromPcm(samples, 8000)?.length).toBe(bars);
});

test('a waveform is drawn with any number of bars', () => {
  expect(resampleWaveform([0, 4, 8], 6)).toEqual([0, 0, 4, 4, 8, 8]);
  // Five values in two slices split as 0, 4 and 8, 10, 20.
  expect(resampleWaveform([0, 4, 8, 10, 20], 2)).toEqual([2, 38 / 3]);
  expect(resampleWaveform([], 40)).toEqual([]);
  expect(resampleWaveform([1], 0)).toEqual([]);
});

test.each([[[]], [Array(101).fill(1)], [[3.5]], [[-1]], [[32]], ['1'], [null]])(
  '%j is no waveform',
  (value) => expect(isValidWaveform(value)).toBe(false),
);
