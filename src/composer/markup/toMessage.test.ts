/*
 * Checks that the sent part is counted in characters of the message, without markup, while the
 * rest comes back as written, with its mentions moved.
 */
import { leftOf, toMessage } from './toMessage';

const mention = { userId: 7, offset: 0, length: 4 };

test.each([
  ['', 'раз два три', 'раз два три'],
  ['раз', ' раз два три ', 'два три'],
  ['раз', 'раз\n\nдва\nтри', 'два\nтри'],
  ['раз', '**раз** **два** три', '**два** три'],
  ['раз два', '> раз **два**\nтри', 'три'],
  ['раз два три', 'раз два три', ''],
])('after %j of %j, %j is left to write', (sent, text, left) => {
  const message = toMessage({ text, mentions: [] });
  expect(message.text.startsWith(sent)).toBe(true);
  expect(leftOf({ text, mentions: [] }, sent.length)).toEqual({ text: left, mentions: [] });
});

test('mentions stay on their names', () => {
  const text = 'Анна, зови: Илья';
  const mentions = [mention, { ...mention, offset: 12 }];
  // The first mention goes with the sent part; the second moves from 12 to 6, by the 5 sent and
  // the space trimmed after them.
  const left = { text: 'зови: Илья', mentions: [{ ...mention, offset: 6 }] };
  expect(leftOf({ text, mentions }, 5)).toEqual(left);
});
