/** A message text with its formatting and mentions, cut into stretches that are drawn alike. */
import { recordsOf } from '@/lib/readers';

import type { Mention, Message, TextEntity } from '../types';

const STYLES = ['bold', 'italic', 'underline', 'strikethrough', 'code', 'spoiler'] as const;

export type SpanStyle = (typeof STYLES)[number];

export interface RichSpan {
  text: string;
  /** In the order of the entities that gave them. */
  styles: SpanStyle[];
  url?: string;
  userId?: number;
  /** Tells the spoilers of one message apart. */
  spoilerId?: number;
}

export interface RichBlock {
  kind: 'paragraph' | 'pre' | 'blockquote';
  spans: RichSpan[];
}

const isPlaced = ({ offset, length }: { offset: unknown; length: unknown }) =>
  typeof offset === 'number' && typeof length === 'number';

/** Older messages carry their links in a list of their own. */
export const entitiesFromLegacy = (
  entities?: readonly TextEntity[],
  links?: Message['links'],
): TextEntity[] | undefined => {
  if (Array.isArray(entities)) {
    return recordsOf(entities).filter(
      (entity) => isPlaced(entity) && typeof entity.type === 'string',
    );
  }
  if (!Array.isArray(links)) return undefined;
  return recordsOf(links)
    .filter((link) => isPlaced(link) && typeof link.url === 'string')
    .map(({ offset, length, url }) => ({ type: 'text_url', offset, length, url }));
};

type Range = TextEntity | (Mention & { type: 'mention' });

/** A range that reaches beyond the text was made for another one: it is dropped, not shortened. */
const usableRanges = (
  text: string,
  entities?: readonly TextEntity[],
  mentions?: readonly Mention[],
): Range[] =>
  [
    ...recordsOf(entities),
    ...recordsOf(mentions).map((mention) => ({ ...mention, type: 'mention' as const })),
  ].filter(
    ({ offset, length }) =>
      Number.isInteger(offset) &&
      Number.isInteger(length) &&
      offset >= 0 &&
      length >= 1 &&
      offset + length <= text.length,
  );

/**
 * Gives, for each stretch, the place in the list of the first range that covers it. A stretch that has
 * one is passed over from then on: thousands of nested ranges take no longer than as many side by side.
 */
const coverBy = (
  ranges: readonly Range[],
  stretchAt: ReadonlyMap<number, number>,
  fits: (range: Range) => boolean,
) => {
  const covering: (number | undefined)[] = [];
  /** Leads from a taken stretch towards the next free one. */
  const next = Array.from({ length: stretchAt.size }, (_, stretch) => stretch);
  const freeFrom = (stretch: number) => {
    while (next[stretch] !== stretch) {
      next[stretch] = next[next[stretch]];
      stretch = next[stretch];
    }
    return stretch;
  };
  ranges.forEach((range, index) => {
    if (!fits(range)) return;
    const end = stretchAt.get(range.offset + range.length)!;
    let stretch = freeFrom(stretchAt.get(range.offset)!);
    while (stretch < end) {
      covering[stretch] = index;
      next[stretch] = stretch + 1;
      stretch = freeFrom(stretch);
    }
  });
  return covering;
};

export const buildRichText = (
  text: string,
  entities?: readonly TextEntity[],
  mentions?: readonly Mention[],
): RichBlock[] => {
  if (!text) return [];
  const ranges = usableRanges(text, entities, mentions);
  if (!ranges.length) return [{ kind: 'paragraph', spans: [{ text, styles: [] }] }];

  const ends = ranges.flatMap(({ offset, length }) => [offset, offset + length]);
  const cuts = [...new Set([0, text.length, ...ends])].sort((a, b) => a - b);
  const stretchAt = new Map(cuts.map((cut, stretch) => [cut, stretch]));
  const cover = (fits: (range: Range) => boolean) => coverBy(ranges, stretchAt, fits);
  const coverOf = (type: Range['type']) => cover((range) => range.type === type);

  const styles = STYLES.map((style) => ({ style, by: coverOf(style) }));
  const spoilers = coverOf('spoiler');
  const links = cover((range) => range.type === 'text_url' && typeof range.url === 'string');
  const mentioned = coverOf('mention');
  const pre = coverOf('pre');
  const quotes = coverOf('blockquote');

  const blocks: RichBlock[] = [];
  for (let i = 0; i < cuts.length - 1; i++) {
    const span: RichSpan = {
      text: text.slice(cuts[i], cuts[i + 1]),
      styles: styles
        .filter(({ by }) => by[i] !== undefined)
        .sort((a, b) => a.by[i]! - b.by[i]!)
        .map(({ style }) => style),
    };
    if (links[i] !== undefined) span.url = (ranges[links[i]!] as TextEntity).url;
    if (mentioned[i] !== undefined) span.userId = (ranges[mentioned[i]!] as Mention).userId;
    if (spoilers[i] !== undefined) span.spoilerId = spoilers[i];

    const kind =
      pre[i] !== undefined ? 'pre' : quotes[i] !== undefined ? 'blockquote' : 'paragraph';
    const last = blocks.at(-1);
    if (last?.kind === kind) last.spans.push(span);
    else blocks.push({ kind, spans: [span] });
  }
  return blocks;
};
