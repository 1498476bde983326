/*
 * Checks typing, sending and showing a birthday as three separate steps. Typing is lenient and may
 * leave a date that doesn't exist in the field; the calendar is checked only on the way to the
 * server and back.
 */
import { birthdayInputToIso, birthdayToInput, maskBirthdayInput } from './birthday';

test('the points come by themselves', () => {
  const shown: string[] = [];
  // Each key is added to what the mask showed last, as in a real field: '12' and '0' give '120',
  // which is shown as '12.0'.
  for (const key of '12031990')
    shown.push(maskBirthdayInput((shown.at(-1) ?? '') + key, shown.at(-1)));
  expect(shown).toEqual([
    '1',
    '12',
    '12.0',
    '12.03',
    '12.03.1',
    '12.03.19',
    '12.03.199',
    '12.03.1990',
  ]);
});

// The columns are the new text, the text before it and what is shown. A shorter text that is part
// of the former one counts as deleting and stays as it is.
test.each([
  ['a typed point', '12.', '12', '12'],
  ['a deleted point', '1203', '12.03', '1203'],
  ['the next digit after it', '12031', '1203', '12.03.1'],
  ['a digit deleted in the middle', '1.03.1990', '12.03.1990', '1.03.1990'],
  ['one digit too many', '12.03.19905', '12.03.1990', '12.03.1990'],
  ['a pasted date', '1990-3-7', '', '07.03.1990'],
  ['a pasted date that is none', '1990-13-45', '', '45.13.1990'],
  ['a letter', 'a', '', ''],
  ['a letter in place of all', 'a', '12.03', '12.03'],
  ['nothing but spaces', '  ', '1', ''],
])('%s', (_, text, before, shown) => {
  expect(maskBirthdayInput(text, before)).toBe(shown);
});

// 1900 is divisible by 100 but not by 400, so it has no 29 February, whereas 2000 has one.
test.each([
  ['', ''],
  [' ', ''],
  ['29.02.2024', '2024-02-29'],
  ['29.02.2000', '2000-02-29'],
  ['7.3.1990', '1990-03-07'],
  ['29.02.2023', null],
  ['29.02.1900', null],
  ['31.04.2000', null],
  ['01.01.1899', null],
  ['12.03', null],
  ['1990-03-07', null],
])('“%s” is sent as %s', (typed, iso) => {
  expect(birthdayInputToIso(typed)).toBe(iso);
});

test.each([
  ['1990-3-7', '07.03.1990'],
  ['7.3.1990', '07.03.1990'],
  ['1990-02-30', ''],
  ['весной', ''],
])('“%s” from the server stands in the field as “%s”', (stored, shown) => {
  expect(birthdayToInput(stored)).toBe(shown);
});
