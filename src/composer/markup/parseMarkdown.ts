import type { TextEntity, TextEntityType } from '@/messages/types';

interface ParsedText {
  /** Without the markers. */
  text: string;
  /** In the order of the source, the outer one first. */
  entities: TextEntity[];
  /** For each place in the source, its end included, the place in `text`. */
  map: number[];
}

interface Pair {
  type: TextEntityType;
  open: string;
  close: string;
}

/** Only the first whose opening stands at a place is tried there. */
const PAIRS: readonly Pair[] = [
  { type: 'pre', open: '```', close: '```' },
  { type: 'bold', open: '**', close: '**' },
  { type: 'italic', open: '__', close: '__' },
  { type: 'strikethrough', open: '~~', close: '~~' },
  { type: 'spoiler', open: '||', close: '||' },
  { type: 'underline', open: '<u>', close: '</u>' },
  { type: 'code', open: '`', close: '`' },
  { type: 'italic', open: '*', close: '*' },
];

const ADDRESS_START = /\]\(https?:\/\//y;

/** What is being read: from its start to `end` in the source, after which reading goes on at `resume`. */
interface Fragment {
  end: number;
  resume: number;
  entity: TextEntity;
}

/**
 * Remembers what it found until reading has gone past it: a text full of marks that nothing closes is
 * searched once, not once for each mark. Ask for ever later places only.
 */
const finder = (search: (from: number) => number) => {
  let found = -1;
  return (from: number) => {
    if (found < from) {
      const next = search(from);
      found = next < 0 ? Infinity : next;
    }
    return found;
  };
};

const findPattern = (source: string, pattern: RegExp) =>
  finder((from) => {
    pattern.lastIndex = from;
    return pattern.exec(source)?.index ?? -1;
  });

const breaksOf = (source: string) => {
  const breaks: number[] = [];
  for (let at = source.indexOf('\n'); at >= 0; at = source.indexOf('\n', at + 1)) breaks.push(at);
  return [...breaks, source.length];
};

/**
 * Reads a text from left to right, once. Constructs within constructs are kept on a list of its own, since
 * somebody may paste a line of 100,000 ">", each of which is a quote in the one before it.
 */
class Parser {
  private readonly pieces: string[] = [];
  private length = 0;
  private readonly entities: TextEntity[] = [];
  private readonly map: number[];

  private at = 0;
  private startsLine = true;
  private readonly within: Fragment[] = [];

  /** Where each line ends. */
  private readonly breaks: number[];
  private line = 0;
  /** Where lines begin whose quote marks have been taken off. */
  private readonly unquoted = new Map<number, number>();

  private readonly nextMark: (from: number) => number;
  private readonly nextBracket: (from: number) => number;
  private readonly nextAddressEnd: (from: number) => number;
  private readonly nextClose: Map<Pair, (from: number) => number>;

  constructor(private readonly source: string) {
    this.map = new Array<number>(source.length + 1).fill(-1);
    this.breaks = breaksOf(source);
    this.nextMark = findPattern(source, /[\n[`*_~|<]/g);
    this.nextBracket = finder((from) => source.indexOf(']', from));
    this.nextAddressEnd = findPattern(source, /[\s)]/g);
    this.nextClose = new Map(
      PAIRS.map((pair) => [pair, finder((from) => source.indexOf(pair.close, from))]),
    );
  }

  parse(): ParsedText {
    while (this.at < this.source.length || this.within.length) this.step();
    this.map[this.source.length] = this.length;
    return { text: this.pieces.join(''), entities: this.entities, map: this.map };
  }

  private get end() {
    return this.within[this.within.length - 1]?.end ?? this.source.length;
  }

  private step() {
    if (this.at >= this.end) return this.leave();
    if (this.startsLine && this.source[this.at] === '>') return this.enterQuote();
    this.startsLine = false;
    this.copyUpTo(Math.min(this.nextMark(this.at), this.end));
    if (this.at === this.end) return;
    if (this.source[this.at] === '\n') this.breakLine();
    else if (!this.enterLink() && !this.enterPair()) this.copyUpTo(this.at + 1);
  }

  private copyUpTo(end: number) {
    if (end === this.at) return;
    this.pieces.push(this.source.slice(this.at, end));
    while (this.at < end) this.map[this.at++] = this.length++;
  }

  /** What isn't copied stands for the place that the copy has reached. */
  private drop(from: number, to: number) {
    for (let at = from; at < to; at++) this.map[at] = this.length;
  }

  private breakLine() {
    this.copyUpTo(this.at + 1);
    this.line += 1;
    this.at = this.startOf(this.line);
    this.startsLine = true;
  }

  private startOf(line: number) {
    return this.unquoted.get(line) ?? this.breaks[line - 1] + 1;
  }

  private enter(type: TextEntityType, from: number, end: number, resume: number, url?: string) {
    const entity = { type, offset: this.length, length: 0, ...(url !== undefined && { url }) };
    this.entities.push(entity);
    this.within.push({ end, resume, entity });
    this.drop(this.at, from);
    this.at = from;
    this.startsLine = true;
  }

  private leave() {
    const { end, resume, entity } = this.within.pop()!;
    entity.length = this.length - entity.offset;
    this.drop(end, resume);
    this.at = resume;
    this.startsLine = false;
  }

  private enterQuote() {
    const { breaks, end, line, source } = this;
    const afterMark = (from: number, lineEnd: number) =>
      from + 1 < Math.min(lineEnd, end) && source[from + 1] === ' ' ? from + 2 : from + 1;

    let last = line;
    while (last + 1 < breaks.length) {
      const start = this.startOf(last + 1);
      if (start >= end || source[start] !== '>') break;
      last += 1;
      const text = afterMark(start, breaks[last]);
      this.drop(start, text);
      this.unquoted.set(last, text);
    }
    const quoteEnd = Math.min(breaks[last], end);
    this.enter('blockquote', afterMark(this.at, breaks[line]), quoteEnd, quoteEnd);
  }

  private enterLink() {
    const { at, source } = this;
    if (source[at] !== '[') return false;
    const labelEnd = this.nextBracket(at + 1);
    if (labelEnd === at + 1 || labelEnd > this.breaks[this.line]) return false;
    ADDRESS_START.lastIndex = labelEnd;
    if (!ADDRESS_START.test(source)) return false;
    const afterScheme = ADDRESS_START.lastIndex;
    const addressEnd = this.nextAddressEnd(afterScheme);
    if (addressEnd === afterScheme || addressEnd >= this.end || source[addressEnd] !== ')')
      return false;
    const url = source.slice(labelEnd + 2, addressEnd);
    this.enter('text_url', at + 1, labelEnd, addressEnd + 1, url);
    return true;
  }

  private enterPair() {
    const { at, source } = this;
    const pair = PAIRS.find(({ open }) => source.startsWith(open, at));
    if (!pair) return false;
    const from = at + pair.open.length;
    const to = this.nextClose.get(pair)!(from);
    const resume = to + pair.close.length;
    if (to === from || resume > this.end) return false;
    if (/\s/.test(source[from]) || this.isSpaceBefore(to)) return false;
    this.enter(pair.type, from, to, resume);
    return true;
  }

  /** Ahead of the reading, only quote marks have been dropped: a line break stands before those. */
  private isSpaceBefore(place: number) {
    return this.map[place - 1] >= 0 || /\s/.test(this.source[place - 1]);
  }
}

/** Turns typed markup into formatting. Takes a time in proportion to the text, whatever is in it. */
export const parseMarkdown = (source: string): ParsedText => new Parser(source).parse();
