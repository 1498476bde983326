/*
 * Checks the pure rules for sizes, filmstrip times, scrubbing and the clock in one table of actual
 * and expected values.
 */
import {
  captureCircleSize,
  filmstripTimesMs,
  formatCaptureElapsed,
  scrubTimeMs,
  shouldPublishElapsed,
} from './captureRules';

// 3.9 frames count as 3, so 7000 ms falls into slices of 2333.3 ms with their middles at 1167,
// 3500 and 5833.
test.each<[string, unknown, unknown]>([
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
