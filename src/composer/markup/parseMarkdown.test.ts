/*
 * Checks the text, the entities and the place map that parsing gives, then feeds the parser very
 * long runs of marks to show that its time and stack hold out.
 */
import { parseMarkdown } from './parseMarkdown';

/** "bold 0+1" for a bold range at 0 that is one long. */
const parse = (source: string) => {
  const { text, entities } = parseMarkdown(source);
  return [text, ...entities.map(({ type, offset, length }) => `${type} ${offset}+${length}`)];
};

// Where null is expected, the source has to come back unchanged and without entities. In "***a***"
// the first two stars open bold and the nearest pair closes it, so "*a" is bold and the last star
// stays as text.
test.each([
  ['**a**', ['a', 'bold 0+1']],
  [
    '__a__ ~~b~~ <u>c</u> ||d||',
    ['a b c d', 'italic 0+1', 'strikethrough 2+1', 'underline 4+1', 'spoiler 6+1'],
  ],
  ['> a\n> b', ['a\nb', 'blockquote 0+3']],
  ['до\n>a\nпосле', ['до\na\nпосле', 'blockquote 3+1']],
  ['>> x', ['x', 'blockquote 0+1', 'blockquote 0+1']],
  ['> ', ['', 'blockquote 0+0']],
  ['```\ncode\n```', ['```\ncode\n```']],
  ['```a\nb```', ['a\nb', 'pre 0+3']],
  ['`2*3*4`', ['234', 'code 0+3', 'italic 1+1']],
  ['***a***', ['*a*', 'bold 0+2']],
  ['*a**', ['a*', 'italic 0+1']],
  ['**a **b** c**', ['**a b c**', 'bold 4+1']],
  ['**>a**', ['a', 'bold 0+1', 'blockquote 0+1']],
  ['||x||y||', ['xy||', 'spoiler 0+1']],
  ['> **a\n>** b', ['**a\n** b', 'blockquote 0+8']],
  ['> **a\n> b** c', ['a\nb c', 'blockquote 0+5', 'bold 0+3']],
  ['[**b** c](https://x.ru) d', ['b c d', 'text_url 0+3', 'bold 0+1']],
  ['** a** [](https://x.ru) [a](ftp://x) [a\nb](https://x.ru) [a](https://x y)', null],
])('%j', (source, expected) => expect(parse(source)).toEqual(expected ?? [source]));

test('each place in the source has its place in the text', () => {
  expect(parseMarkdown('**a**').map).toEqual([0, 0, 0, 1, 1, 1]);
  // The second line's mark and space are dropped on entering the quote, before anything has been
  // copied, so places 4 and 5 hold 0 although "a" and the line break come before them.
  expect(parseMarkdown('> a\n> b').map).toEqual([0, 0, 0, 1, 0, 0, 2, 3]);
  expect(parseMarkdown('я [a](http://b)').map).toEqual([0, 1, 2, 2, ...Array(12).fill(3)]);
  expect(parseMarkdown('[a](http://b)').entities[0].url).toBe('http://b');
});

const MANY = 100_000;

test.each(['<u>', '[', '`', '*', '**a ', '~~a ', '[a](http://', '<u>[` *__ '])(
  'many %j that nothing closes stay as they are',
  (mark) => {
    const source = mark.repeat(MANY);
    // It takes minutes, more than a test has, when each mark searches the rest of the text.
    const { text, entities } = parseMarkdown(source);
    // Comparing to a boolean keeps a failure from printing the whole long text.
    expect([text === source, entities]).toEqual([true, []]);
  },
);

test.each([
  ['in one line', '>', MANY],
  ['in as many lines', '>\n', 1],
])('many quote marks %s neither freeze the parser nor overflow its stack', (_, marks, quotes) => {
  // In one line each mark is a quote within the one before it, which gives 100,000; on lines of
  // their own they all belong to one quote. The map has one place more than the source, for its
  // end.
  const { entities, map } = parseMarkdown(marks.repeat(MANY));
  expect([entities.length, map.length]).toEqual([quotes, marks.length * MANY + 1]);
});
