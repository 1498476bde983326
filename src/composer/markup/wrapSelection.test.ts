/*
 * Checks which markup is put around a selection and what stays selected, with both drawn into one
 * string by brackets.
 */
import { wrapSelection, type TextFormat } from './wrapSelection';

/** Brackets stand for the selection. */
const wrap = (marked: string, format: TextFormat, address?: string) => {
  const start = marked.indexOf('⟨');
  // The opening bracket is still counted here, so one is taken off: in the first row the closing
  // one is at 11 and the end is 10.
  const end = marked.indexOf('⟩') - 1;
  // The ends go in reversed, so each row also needs them put in order.
  const { text, selection } = wrapSelection(
    marked.replace(/[⟨⟩]/g, ''),
    end,
    start,
    format,
    address,
  );
  return `${text.slice(0, selection.start)}⟨${text.slice(selection.start, selection.end)}⟩${text.slice(selection.end)}`;
};

test.each<[string, TextFormat, string]>([
  ['привет ⟨мир⟩', 'bold', 'привет **⟨мир⟩**'],
  ['⟨⟩', 'underline', '<u>⟨⟩</u>'],
  ['a\nb⟨c\nd⟩e', 'blockquote', 'a\n> ⟨bc\n> d⟩e'],
  ['⟨\nb⟩', 'blockquote', '> ⟨\n> b⟩'],
  ['a⟨b⟩', 'link', 'a[⟨b⟩](https://)'],
  ['⟨⟩', 'link', '[⟨https://⟩](https://)'],
])('%s in %s', (marked, format, expected) =>
  expect(wrap(marked, format, 'https://')).toBe(expected),
);

test('ends beyond the text are those of the text', () => {
  expect(wrapSelection('abc', 99, -5, 'spoiler')).toEqual({
    text: '||abc||',
    selection: { start: 2, end: 5 },
  });
});
