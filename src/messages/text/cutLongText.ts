import { MESSAGE_TEXT_MAX } from '../splitMessage';
import type { TextBlock } from './textRuns';

const PIECE_LENGTH = 1000;
/** Whole characters, up to a blank where there is one. */
const PIECE = /[^]{1,999}(?:\s|$)|[^]{1,500}/gu;

const cutBlock = ({ kind, runs }: TextBlock) => {
  const pieces: TextBlock[] = [];
  let room = 0;
  for (const run of runs) {
    for (const text of run.text.match(PIECE)!) {
      if (text.length > room) {
        pieces.push({ kind, runs: [] });
        room = PIECE_LENGTH;
      }
      pieces.at(-1)!.runs.push({ ...run, text });
      room -= text.length;
    }
  }
  return pieces;
};

/**
 * The time to lay out a text may grow with the square of its length: Chromium takes half a minute for
 * 100,000 right-to-left letters. What is longer than any message that the app sends is drawn in pieces.
 */
export const cutLongText = (blocks: TextBlock[]): TextBlock[] =>
  blocks.flatMap((block) => {
    const length = block.runs.reduce((sum, { text }) => sum + text.length, 0);
    return length > MESSAGE_TEXT_MAX ? cutBlock(block) : [block];
  });
