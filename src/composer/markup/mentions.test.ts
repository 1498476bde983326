/*
 * Checks that mentions follow their names through edits, trimming and the removal of markup, and
 * are dropped when the name doesn't survive.
 */
import { adjustMentions, remapMentions, trimAdjust } from './mentions';
import { parseMarkdown } from './parseMarkdown';

/**
 * Marks "Bob" in "Hi Bob", which the edits below start from.
 */
const bob = { userId: 7, offset: 3, length: 3 };

test.each([
  ['a letter before it', 'Hi xBob', 4],
  ['a letter after it', 'Hi Bobx', 3],
  ['its last letter again', 'Hi Bobb', 3],
  ['its first letter again', 'Hi BBob', 4],
  ['a letter within', 'Hi Boxb', null],
  ['one of its letters gone', 'Hi Bb', null],
  ['another word before it', 'Ho Bob', 3],
  ['a longer word before it', 'Hello Bob', 6],
  ['nothing', 'Hi Bob', 3],
  ['everything gone', '', null],
])('a mention after %s', (_, next, offset) =>
  expect(adjustMentions([bob], 'Hi Bob', next)).toEqual(
    offset === null ? [] : [{ ...bob, offset }],
  ),
);

test('a mention goes out with the offsets of the text that is sent', () => {
  const typed = '  **Hi** Bob ';
  // Trimming takes 2 off the offset, 9 to 7. In "**Hi** Bob" the map then leads from 7 to 3 and
  // from 10 to 6, so offset 3 and length 3 remain.
  const { text, mentions } = trimAdjust([{ ...bob, offset: 9 }], typed);
  expect(remapMentions(mentions, parseMarkdown(text).map)).toEqual([bob]);
});

test('a mention of what is cut off or only markup is dropped', () => {
  expect(trimAdjust([bob], '  Hi ')).toEqual({ text: 'Hi', mentions: [] });
  const { map } = parseMarkdown('**a**');
  // Both ends map to 0, which leaves no length.
  expect(remapMentions([{ userId: 7, offset: 0, length: 2 }], map)).toBeUndefined();
  expect(remapMentions([{ userId: 7, offset: 4, length: 9 }], map)).toBeUndefined();
  expect(remapMentions(undefined, map)).toBeUndefined();
});
