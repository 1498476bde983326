/*
 * Checks that very long texts are drawn in several pieces without losing anything, cut at line
 * ends where there are some, and otherwise between words or whole characters.
 */
import { cutLongText } from './cutLongText';

const piecesOf = (...texts: string[]) =>
  cutLongText(texts.map((text) => ({ text, styles: [] }))).map((runs) =>
    runs.map(({ text }) => text).join(''),
  );

test('a text of a length that nobody sends is drawn in pieces that end where lines do', () => {
  const line = 'Длинная строка, в которой нечего резать.';
  // Every other line is empty, so that cuts next to empty lines are tried too.
  const lines = Array.from({ length: 500 }, (_, i) => (i % 2 ? '' : line));
  const pieces = piecesOf(lines.slice(0, 70).join('\n') + '\n', lines.slice(70).join('\n'));
  expect(pieces.length).toBeGreaterThan(1);
  const drawn = pieces.flatMap((piece) => piece.split('\n'));
  // A zero-width space may stand in for an empty line, so it is taken out before comparing.
  expect(drawn.map((shown) => shown.replace('\u200B', ''))).toEqual(lines);
  // A browser draws no empty line at the end of a text.
  expect(pieces.slice(0, -1).every((piece) => !piece.endsWith('\n'))).toBe(true);
});

test('a line that never ends is cut between its words, or between whole characters', () => {
  const text = 'слово '.repeat(1000) + '🙂'.repeat(5000);
  const pieces = piecesOf(text);
  expect(pieces.join('')).toBe(text);
  expect(pieces[0]).toMatch(/слово $/);
  expect(Math.max(...pieces.map(({ length }) => length))).toBeLessThanOrEqual(4096);
  // Half of a surrogate pair at either end would make a piece ill-formed.
  expect(pieces.every((piece) => piece.isWellFormed())).toBe(true);
});
