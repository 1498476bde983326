/*
 * Pins down how phone numbers are read, formatted while typed and turned into the form with a plus
 * sign. The cases pass no region, so they rest on the default 'RU'. Formatting and reading are
 * also run one after the other, since whatever the formatter makes of a pasted text must still be
 * read as the same number.
 */
import { formatAsYouType, formattedCaret, toE164 } from './phoneNumber';

test.each([
  ['8 (900) 123-45-67', '+79001234567'],
  ['900 123-45-67', '+79001234567'],
  ['+375 29 123-45-67', '+375291234567'],
  ['+7 900 123-45-6', null],
  ['', null],
  // Numbers for trying things out.
  ['+70 (55) 123-45-67', '+70551234567'],
  ['70551234567', '+70551234567'],
  ['+7055123456', null],
  ['+705512345678', null],
])('"%s" is the number %s', (text, number) => {
  expect(toE164(text)).toBe(number);
});

test('a pasted number is formatted whatever stands around it', () => {
  for (const pasted of [' +7 (900) 123-45-67 ', 'Тел.: +79001234567', '\u202a+7 900 1234567\u202c'])
    expect(toE164(formatAsYouType(pasted))).toBe('+79001234567');
});

// Starts from eleven digits and goes down to the empty text, which must be formatted without
// trouble too.
test('each press of the delete key takes a digit off the end', () => {
  let text = formatAsYouType('89001234567');
  for (let digits = 10; digits >= 0; digits--) {
    text = formatAsYouType(text.slice(0, -1));
    expect(text.replace(/\D/g, '')).toBe('89001234567'.slice(0, digits));
  }
});

// The bar marks the caret and is taken out before the call. In the first case seven digits stand
// before it, and the seventh digit of the formatted text is at index 10, so the caret belongs at
// 11.
test.each([
  ['a digit typed in the middle', '8 (900) 129|3-45-6', '8 (900) 129|-34-56'],
  ['a deleted dash', '8 (900) 123|45-67', '8 (900) 123|-45-67'],
  ['a digit before the plus sign', '9|+7 900', '9|7 900'],
  ['nothing before the caret', '|900 123', '|900 123'],
  ['the end', '89001|', '8 (900) 1|'],
])('the caret stays after its digit: %s', (_, typed, formatted) => {
  const [before, after] = typed.split('|');
  const text = formatted.replace('|', '');
  expect(formattedCaret(before + after, before.length, text)).toBe(formatted.indexOf('|'));
});
