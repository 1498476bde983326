import { breakPoint, MESSAGE_TEXT_MAX } from '../splitMessage';
import type { TextRun } from './textRuns';

const ZERO_WIDTH_SPACE = '\u200B';

const between = (runs: TextRun[], from: number, to: number) => {
  let end = 0;
  return runs.flatMap((run) => {
    const start = end;
    end += run.text.length;
    const text = run.text.slice(Math.max(0, from - start), Math.max(0, to - start));
    return text ? [{ ...run, text }] : [];
  });
};

/**
 * The time to lay out a text may grow with the square of its length: Chromium takes half a minute for
 * 100,000 right-to-left letters. What is longer than any message that the app sends is drawn in pieces,
 * which end where lines do.
 */
export const cutLongText = (runs: TextRun[]): TextRun[][] => {
  const text = runs.map((run) => run.text).join('');
  const pieces: TextRun[][] = [];
  for (let start = 0, end; start < text.length; start = end) {
    const isRest = text.length - start <= MESSAGE_TEXT_MAX;
    end = isRest ? text.length : breakPoint(text, start, MESSAGE_TEXT_MAX);
    // The next piece begins a line of its own.
    const hasBreak = !isRest && text[end - 1] === '\n';
    const piece = between(runs, start, hasBreak ? end - 1 : end);
    // Else a browser would leave out an empty line at the end.
    if (hasBreak && text[end - 2] === '\n') piece.push({ text: ZERO_WIDTH_SPACE, styles: [] });
    pieces.push(piece);
  }
  return pieces;
};
