/*
 * Checks how a text too long for one message is cut, how the parts are trimmed, and how marks move
 * with their text. The table uses the default limit of 4096 UTF-16 units; the tests after it use
 * texts of a few letters.
 */
import { partCount, splitMessage, trimMessage } from './splitMessage';

const line = (length: number) => 'а'.repeat(length);
const split = (text: string, limit?: number) =>
  splitMessage(text, undefined, undefined, limit).map((part) => part.text);

// The window of 4096 has its middle at 2048. A space at index 2048 is still a place to cut; one at
// 2047 is not, so those 5048 units are cut hard at 4096 and leave 952.
test.each([
  ['up to the limit, untrimmed', ` ${line(4094)} `, [` ${line(4094)} `]],
  ['without a place to cut', line(10_000), [line(4096), line(4096), line(1808)]],
  ['no emoji in two', `${line(4095)}😀а`, [line(4095), '😀а']],
  [
    'after the last word',
    `${line(3000)} ${line(500)} ${line(900)}`,
    [`${line(3000)} ${line(500)}`, line(900)],
  ],
  [
    'after a line rather than a word',
    `${line(2999)}\n${line(1000)} ${line(99)}`,
    [line(2999), `${line(1000)} ${line(99)}`],
  ],
  ['at the middle', `${line(2048)} ${line(3000)}`, [line(2048), line(3000)]],
  [
    'not before the middle',
    `${line(2047)} ${line(3000)}`,
    [`${line(2047)} ${line(2048)}`, line(952)],
  ],
  ['without empty parts', `${' '.repeat(5000)}а${'\n'.repeat(5000)}`, ['а']],
  ['nothing but white space', ' '.repeat(5000), ['']],
])('cuts %s', (_, text, parts) => {
  expect(split(text)).toEqual(parts);
  // Short texts take a shortcut in partCount, which has to agree with the real split.
  expect(partCount(text)).toBe(parts.length);
});

test('the smallest part holds a surrogate pair', () => {
  // The limit of 1 is raised to 2, or no emoji would fit.
  expect(split('😀😀а', 1)).toEqual(['😀', '😀', 'а']);
});

test('marks follow their text, in both parts when the cut goes through them', () => {
  const mention = { userId: 5, offset: 4, length: 6 };
  const bold = { type: 'bold', offset: 8, length: 2 } as const;
  // The cut falls at 8: the mention over 4 to 10 gives 4 units to the first part and 2 to the
  // second, while the bold starts right at the cut and leaves nothing before it.
  expect(splitMessage('абвгдежзик', [mention], [bold], 8)).toEqual([
    { text: 'абвгдежз', mentions: [{ userId: 5, offset: 4, length: 4 }] },
    {
      text: 'ик',
      mentions: [{ userId: 5, offset: 0, length: 2 }],
      entities: [{ ...bold, offset: 0 }],
    },
  ]);
  expect(trimMessage({ text: '  аб ', mentions: [{ userId: 5, offset: 1, length: 3 }] })).toEqual({
    text: 'аб',
    mentions: [{ userId: 5, offset: 0, length: 2 }],
  });
});
