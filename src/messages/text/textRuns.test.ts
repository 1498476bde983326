/*
 * Follows small models through textBlocks: spans become runs, line breaks at block borders are
 * dropped, and what exceeds MAX_RUNS is joined. The helpers build spans and blocks with only the
 * fields that a case is about.
 */
import type { RichBlock, RichSpan } from './buildRichText';
import { MAX_RUNS, textBlocks } from './textRuns';

const span = (text: string, more: Partial<RichSpan> = {}): RichSpan => ({
  text,
  styles: [],
  ...more,
});
const block = (kind: RichBlock['kind'], ...spans: RichSpan[]): RichBlock => ({ kind, spans });

test('links and handles are found where nothing else is marked', () => {
  const [{ runs }] = textBlocks([
    block(
      'paragraph',
      span('@Anna_1: www.a.ru!'),
      span('www.b.ru', { styles: ['bold'] }),
      span('www.c.ru', { url: 'd.ru', userId: 7 }),
      span('Аня', { userId: 7 }),
    ),
  ]);
  expect(runs.map(({ text, target }) => [text, target])).toEqual([
    ['@Anna_1', { handle: 'anna_1' }],
    [': ', undefined],
    ['www.a.ru', { url: 'www.a.ru' }],
    ['!', undefined],
    ['www.b.ru', undefined],
    ['www.c.ru', { url: 'd.ru' }],
    ['Аня', { userId: 7 }],
  ]);
});

// Each border takes one break at most: "c" loses its own, so "\nd" keeps the one it starts with.
// The paragraph left empty disappears.
test('the line break beside a box leaves no empty line', () => {
  const shown = textBlocks([
    block('paragraph', span('a\n\n')),
    block('pre', span('b')),
    block('paragraph', span('\n')),
    block('blockquote', span('c\n')),
    block('paragraph', span('\nd')),
  ]);
  // The default comma of the inner join would show a leftover empty run.
  const texts = shown.map(({ runs }) => runs.map(({ text }) => text).join());
  expect(texts).toEqual(['a\n', 'b', 'c', '\nd']);
});

test('what is too much is drawn in one piece, and hidden if a part of it was', () => {
  const spans = Array.from({ length: MAX_RUNS }, () => span('a', { styles: ['bold'] }));
  const rest = [
    block('pre', span('b')),
    block('paragraph', span('c', { styles: ['spoiler'], spoilerId: 3 })),
  ];
  // The first block uses up all the room, and "b" brings it to -1. Slicing by that moves "b" into
  // the joined run, which keeps the kind of its block and takes the spoilerId from "c".
  const [first, second, ...more] = textBlocks([block('paragraph', ...spans), ...rest]);
  expect(first.runs).toHaveLength(MAX_RUNS);
  expect(second).toEqual({ kind: 'pre', runs: [{ text: 'bc', styles: [], spoilerId: 3 }] });
  expect(more).toEqual([]);
});

// The closing marks go into the run that opened the direction, so "c" is drawn on its own terms.
test('a direction ends with its run', () => {
  const [{ runs }] = textBlocks([
    block('paragraph', span('\u202Eab\u2067', { url: 'a.ru' }), span('c')),
  ]);
  expect(runs.map(({ text }) => text)).toEqual(['\u202Eab\u2067\u2069\u202C', 'c']);
});
