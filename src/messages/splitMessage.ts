/** All lengths and offsets count UTF-16 units. */
import type { Mention, TextEntity } from './types';

/** A longer text goes out as several messages; an edit can't be longer. */
export const MESSAGE_TEXT_MAX = 4096;

/** A text with what is marked in it; absent lists are empty ones. */
export interface MessagePart {
  text: string;
  mentions?: Mention[];
  entities?: TextEntity[];
}

/** What reaches beyond the range is shortened, and moved to count from its start. */
const spansFor = <Span extends Mention | TextEntity>(
  spans: readonly Span[] = [],
  from: number,
  to: number,
) => {
  const inside = spans
    .map((span) => {
      const start = Math.max(span.offset, from);
      const end = Math.min(span.offset + span.length, to);
      return { ...span, offset: start - from, length: end - start };
    })
    .filter(({ length }) => length > 0);
  return inside.length ? inside : undefined;
};

const cut = ({ text, mentions, entities }: MessagePart, from: number, to: number): MessagePart => ({
  text: text.slice(from, to),
  mentions: spansFor(mentions, from, to),
  entities: spansFor(entities, from, to),
});

/** Without the white space around the range. */
const cutTrimmed = (whole: MessagePart, from: number, to: number) => {
  const range = whole.text.slice(from, to);
  const start = to - range.trimStart().length;
  return cut(whole, start, Math.max(start, from + range.trimEnd().length));
};

export const trimMessage = (whole: MessagePart) => cutTrimmed(whole, 0, whole.text.length);

/** After a line or else a word, unless that would leave less than half of the window. */
export const breakPoint = (text: string, start: number, window: number) => {
  const end = start + window;
  const middle = start + Math.floor(window / 2);
  const secondHalf = text.slice(middle, end);
  for (const separator of ['\n', ' ']) {
    const at = secondHalf.lastIndexOf(separator);
    if (at >= 0) return middle + at + 1;
  }
  const splitsPair = /^[\uD800-\uDBFF][\uDC00-\uDFFF]/.test(text.slice(end - 1, end + 1));
  return splitsPair ? end - 1 : end;
};

/** The messages that a text becomes, at least one. */
export const splitMessage = (
  text: string,
  mentions?: Mention[],
  entities?: TextEntity[],
  limit = MESSAGE_TEXT_MAX,
): MessagePart[] => {
  const whole = { text, mentions, entities };
  if (text.length <= limit) return [cut(whole, 0, text.length)];
  // Room for a surrogate pair.
  const window = Math.max(2, limit);
  const parts: MessagePart[] = [];
  for (let start = 0, end; start < text.length; start = end) {
    end = text.length - start <= window ? text.length : breakPoint(text, start, window);
    parts.push(cutTrimmed(whole, start, end));
  }
  const filled = parts.filter((part) => part.text);
  return filled.length ? filled : [{ text: '' }];
};

export const partCount = (text: string, limit = MESSAGE_TEXT_MAX) =>
  text.length <= limit ? 1 : splitMessage(text, undefined, undefined, limit).length;
