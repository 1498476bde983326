/*
 * Checks how ranges over a text become blocks of spans: where the text is cut, which range wins
 * where several overlap, and which ranges are dropped. The outline helper flattens the result into
 * short strings, so that the expected values can be read at a glance. The last tests cover the
 * older list of links and the cost of deep nesting.
 */
import type { TextEntity, TextEntityType } from '../types';
import { buildRichText, entitiesFromLegacy, type RichBlock } from './buildRichText';

/**
 * The casts let through what the types forbid, such as an unknown type or a text_url without its
 * url.
 */
const entity = (type: string, offset: number, length: number, url?: string) =>
  ({ type: type as TextEntityType, offset, length, url }) as TextEntity;

/** A block as its kind and spans, a span as its text and what applies to it. */
const outline = (blocks: RichBlock[]) =>
  blocks.map(({ kind, spans }) => [
    kind,
    ...spans.map(({ text, styles, url, userId, spoilerId }) =>
      [text, ...styles, url, userId && `@${userId}`, spoilerId !== undefined && `#${spoilerId}`]
        .filter((part) => part !== undefined && part !== false)
        .join('|'),
    ),
  ]);

/**
 * Eleven units: "Hello" is 0 to 5, the space is 5, "world" is 6 to 11. A range of 0 to 12 is thus
 * one too long and is dropped whole.
 */
const TEXT = 'Hello world';

// Each range cuts at both its ends: bold 0 to 5 and italic 3 to 8 give cuts at 0, 3, 5, 8 and 11,
// hence four spans. A spoiler's id is its place in the list, so with a bold between them the two
// spoilers get 0 and 2.
test.each<[string, TextEntity[], unknown]>([
  ['nothing', [], [['paragraph', TEXT]]],
  [
    'ranges that cross',
    [entity('bold', 0, 5), entity('italic', 3, 5)],
    [['paragraph', 'Hel|bold', 'lo|bold|italic', ' wo|italic', 'rld']],
  ],
  [
    'the order of the list, not of the text',
    [entity('italic', 0, 11), entity('bold', 0, 5), entity('bold', 0, 11)],
    [['paragraph', 'Hello|italic|bold', ' world|italic|bold']],
  ],
  [
    'a block in a block',
    [entity('blockquote', 0, 11), entity('pre', 2, 3)],
    [
      ['blockquote', 'He'],
      ['pre', 'llo'],
      ['blockquote', ' world'],
    ],
  ],
  [
    'neighbours of one kind',
    [entity('pre', 0, 5), entity('pre', 5, 1)],
    [
      ['pre', 'Hello', ' '],
      ['paragraph', 'world'],
    ],
  ],
  [
    'what an unknown type cuts',
    [entity('glow', 0, 2), entity('text_url', 0, 5), entity('text_url', 0, 5, 'a.ru')],
    [['paragraph', 'He|a.ru', 'llo|a.ru', ' world']],
  ],
  [
    'two spoilers, one of them cut',
    [entity('spoiler', 0, 5), entity('bold', 2, 1), entity('spoiler', 6, 5)],
    [['paragraph', 'He|spoiler|#0', 'l|spoiler|bold|#0', 'lo|spoiler|#0', ' ', 'world|spoiler|#2']],
  ],
  [
    'ranges made for another text',
    [
      entity('bold', 0, 12),
      entity('bold', -1, 3),
      entity('bold', 3, 0),
      entity('bold', 0.5, 2),
      entity('bold', NaN, 2),
      null as unknown as TextEntity,
    ],
    [['paragraph', TEXT]],
  ],
])('%s', (_, entities, expected) => {
  expect(outline(buildRichText(TEXT, entities))).toEqual(expected);
});

test('a mention may lie on a link', () => {
  const link = entity('text_url', 0, 5, 'a.ru');
  const mention = { userId: 7, offset: 0, length: 5 };
  expect(outline(buildRichText(TEXT, [link], [mention]))).toEqual([
    ['paragraph', 'Hello|a.ru|@7', ' world'],
  ]);
  // Without text there are no blocks at all, whatever the ranges say.
  expect(buildRichText('', [link], [mention])).toEqual([]);
});

test('the older list of links counts only without entities', () => {
  const links = [
    { offset: 0, length: 5, url: 'a.ru' },
    { offset: 0, length: 5 },
  ] as never;
  expect(entitiesFromLegacy(undefined, links)).toEqual([entity('text_url', 0, 5, 'a.ru')]);
  expect(entitiesFromLegacy([], links)).toEqual([]);
  // An entity without a type is dropped, yet the links still don't count: it's the presence of the
  // list that decides, not what is left of it.
  expect(entitiesFromLegacy([{ offset: 0, length: 5 } as never], links)).toEqual([]);
  expect(entitiesFromLegacy()).toBeUndefined();
});

test('ten thousand nested ranges', () => {
  // Range i covers i to 100,000 - i, which makes 20,000 different cuts and 19,999 stretches.
  // Visiting each stretch again for each range that covers it would take 100 million steps.
  const nested = Array.from({ length: 10_000 }, (_, i) => entity('bold', i, 100_000 - 2 * i));
  expect(buildRichText('а'.repeat(100_000), nested)[0].spans).toHaveLength(19_999);
});
