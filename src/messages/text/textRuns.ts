/** What a message text is drawn from: plain pieces, and those that have a look or answer a tap. */
import type { RichBlock, RichSpan, SpanStyle } from './buildRichText';
import { endDirections } from './endDirections';
import { splitLinks } from './links';
import { mentionHandle, splitMentions } from './mentions';

export type RunTarget = { url: string } | { userId: number } | { handle: string };

export interface TextRun {
  text: string;
  styles: SpanStyle[];
  /** What a tap opens. */
  target?: RunTarget;
  /** Covered until the reader taps a part of this spoiler. */
  spoilerId?: number;
}

export interface TextBlock {
  kind: RichBlock['kind'];
  runs: TextRun[];
}

/** Each may be a view of its own. No message that somebody means to be read comes near. */
export const MAX_RUNS = 500;

const plainRuns = (text: string): TextRun[] =>
  splitLinks(text).flatMap(({ type, value }): TextRun[] => {
    if (type === 'link') return [{ text: value, styles: [], target: { url: value } }];
    return splitMentions(value).map((segment) => {
      const run = { text: segment.value, styles: [] };
      return segment.type === 'text'
        ? run
        : { ...run, target: { handle: mentionHandle(segment.value) } };
    });
  });

const styledRun = ({ text, styles, url, userId, spoilerId }: RichSpan): TextRun => {
  const target = url !== undefined ? { url } : userId !== undefined ? { userId } : undefined;
  return { text, styles, target, spoilerId };
};

/** Links and handles are looked for only where nothing else is marked. */
const runsOf = (span: RichSpan) => {
  const run = styledRun(span);
  const runs = run.target || run.styles.length ? [run] : plainRuns(span.text);
  return runs.map((each) => ({ ...each, text: endDirections(each.text) }));
};

/** A box already ends the line: the line break beside its border would leave an empty one. */
const dropBreaksAtBorders = (blocks: TextBlock[]) => {
  for (let i = 1; i < blocks.length; i++) {
    const before = blocks[i - 1].runs.at(-1)!;
    const after = blocks[i].runs[0];
    if (before.text.endsWith('\n')) before.text = before.text.slice(0, -1);
    else if (after.text.startsWith('\n')) after.text = after.text.slice(1);
  }
  return blocks
    .map(({ kind, runs }) => ({ kind, runs: runs.filter(({ text }) => text) }))
    .filter(({ runs }) => runs.length);
};

/** What is too much becomes one plain run, hidden if a part of it was. */
const limitRuns = (blocks: TextBlock[]) => {
  let room = MAX_RUNS;
  const full = blocks.findIndex(({ runs }) => (room -= runs.length) < 0);
  if (full < 0) return blocks;
  const { kind, runs } = blocks[full];
  const rest = [runs.slice(room), ...blocks.slice(full + 1).map((block) => block.runs)].flat();
  const joined: TextRun = {
    text: rest.map(({ text }) => text).join(''),
    styles: [],
    spoilerId: rest.find(({ spoilerId }) => spoilerId !== undefined)?.spoilerId,
  };
  return [...blocks.slice(0, full), { kind, runs: [...runs.slice(0, room), joined] }];
};

export const textBlocks = (model: readonly RichBlock[]): TextBlock[] => {
  const blocks = model.map(({ kind, spans }) => ({ kind, runs: spans.flatMap(runsOf) }));
  return limitRuns(dropBreaksAtBorders(blocks));
};
