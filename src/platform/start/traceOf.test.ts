/*
 * Pairs errors with the pattern their trace must match, then looks in each trace for leftovers of
 * texts and keys.
 */
import { traceOf } from './traceOf';

test.each([
  [
    new TypeError("Cannot read property 'name' of undefined"),
    /^Uncaught TypeError: Cannot.*'name'/,
  ],
  [new TypeError('"Привет "мир"" is not a function'), /^Uncaught TypeError: … is not a function\n/],
  [
    new TypeError('No answer from https://host/a?key=1 now'),
    /^Uncaught TypeError: No answer from … now\n/,
  ],
  [new Error('Привет\n    at home'), /^Uncaught Error\n +at (?!home)/],
  [
    Object.assign(new Error('token abc'), { code: 'ERR_DECRYPT' }),
    /^Uncaught Error: ERR_DECRYPT\n/,
  ],
  ['Привет', /^Uncaught string$/],
])('%o leaves a trace without texts and keys', (error, trace) => {
  expect(traceOf(error)).toMatch(trace);
  // The message with `home` has a line that looks like a stack frame, so it must be cut off before
  // frames are picked.
  expect(traceOf(error)).not.toMatch(/Привет|key=|abc|home/);
});
