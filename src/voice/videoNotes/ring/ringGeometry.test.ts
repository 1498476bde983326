/*
 * Checks how touches on the ring become progress and time, mostly at the limits.
 */
import { isOnRing, ringProgressAt, ringTimeSec, stepProgress } from './ringGeometry';

test.each<[string, unknown, unknown]>([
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
])('%s', (_, actual, expected) => expect(actual).toEqual(expected));
