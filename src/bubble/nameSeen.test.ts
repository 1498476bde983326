/*
 * Checks the order of fallback: known name, sent name, then null for blanks.
 */
import { nameSeen } from './nameSeen';

test.each([
  ['Аня', 'Анна', 'Аня'],
  ['', 'Анна', 'Анна'],
  [undefined, '', null],
])('%j and %j give %j', (known, sent, seen) => expect(nameSeen(known, sent)).toBe(seen));
