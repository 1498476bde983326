/*
 * Checks finished mentions in a text, the handle they are looked up by, and the unfinished mention
 * around a caret.
 */
import { mentionHandle, mentionQueryAt, splitMentions } from './mentions';

test.each([
  ['(@abcde), @Anna_1!', ['@abcde', '@Anna_1']],
  [`@${'a'.repeat(32)} @${'b'.repeat(33)}`, [`@${'a'.repeat(32)}`]],
  ['@abcd @1abcde @@abcde anna@mail_ru привет@abcde', ['@abcde']],
])('mentions in %j', (text, expected) => {
  const segments = splitMentions(text);
  expect(segments.filter(({ type }) => type === 'mention').map(({ value }) => value)).toEqual(
    expected,
  );
  expect(segments.map(({ value }) => value).join('')).toBe(text);
});

test('a handle is looked up without its "@", in small letters', () => {
  expect(mentionHandle('@Anna_1')).toBe('anna_1');
});

// The bar marks the caret and is taken out before the call. In "hi @|alex" the caret is 4 and the
// query empty, so start is 4 - 0 - 1 = 3, while end runs on to 8.
test.each([
  ['hi @al|', { start: 3, end: 6, query: 'al' }],
  ['hi @|alex', { start: 3, end: 8, query: '' }],
  ['@ал|ла, привет', { start: 0, end: 6, query: 'ал' }],
  ['@anna|@mail', { start: 0, end: 5, query: 'anna' }],
  [`@${'a'.repeat(32)}|`, { start: 0, end: 33, query: 'a'.repeat(32) }],
  [`@${'a'.repeat(33)}|`, null],
  ['hi @ al|', null],
  ['mail@al|', null],
  ['@@al|', null],
  ['|@al', null],
  ['al|', null],
])('at the caret in %j', (marked, expected) => {
  const caret = marked.indexOf('|');
  expect(mentionQueryAt(marked.replace('|', ''), caret)).toEqual(expected);
});

test('a caret outside the text is in no mention', () => {
  expect(mentionQueryAt('@al', 4)).toBeNull();
});
