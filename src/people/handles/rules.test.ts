/*
 * Pins the rules for handles by running them on sample texts. The tables pair an input with the
 * exact message, or with null where the handle passes, so a change of wording fails here too. The
 * lookup of save errors is tested with a code it knows and one it doesn't.
 */
import {
  channelHandleErrorText,
  handleError,
  handleFormState,
  type HandleKind,
  sanitizeHandleInput,
} from './rules';

const FORM = 'Латиница, цифры и «_»; начинается с буквы, без «__» и «_» на конце';

// The lengths sit on both sides of the limits: 32 letters pass and 33 don't. " Anna1 " passes
// because spaces and capitals are normalized before the check.
test.each<[string, HandleKind, string | null]>([
  ['  ', 'user', 'Введите имя'],
  ['anna', 'user', 'Минимум 5 символов'],
  ['a'.repeat(33), 'user', 'Максимум 32 символа'],
  ['a'.repeat(32), 'user', null],
  [' Anna1 ', 'user', null],
  ['an_na', 'channel', null],
  ['1anna', 'user', FORM],
  ['_anna', 'user', FORM],
  ['anna_', 'user', FORM],
  ['an__na', 'user', FORM],
  ['анна1', 'user', FORM],
  ['anna_bot', 'user', 'Окончание «_bot» зарезервировано за ботами'],
  ['anna_bot', 'bot', null],
  ['annabot', 'bot', 'Имя бота должно заканчиваться на «_bot»'],
])('"%s" for a %s: %s', (handle, kind, error) => {
  expect(handleError(handle, kind)).toBe(error);
});

test('what is typed keeps only what a handle may hold', () => {
  expect(sanitizeHandleInput('Anna.Петрова_1!')).toBe('anna_1');
  expect(sanitizeHandleInput('b'.repeat(40))).toHaveLength(32);
});

test.each([
  ['annaa', 'available', { dirty: false, localError: null, canSave: false }],
  ['', 'idle', { dirty: true, localError: null, canSave: false }],
  ['ann', 'available', { dirty: true, localError: 'Минимум 5 символов', canSave: false }],
  ['annab', 'available', { dirty: true, localError: null, canSave: true }],
  ['annab', 'unchecked', { dirty: true, localError: null, canSave: true }],
  ['annab', 'TAKEN', { dirty: true, localError: null, canSave: false }],
])('a field with "%s", %s', (value, status, expected) => {
  // The starting value is "annaa", so only that row isn't dirty. "ann" can't be saved even when
  // "available", as the local error outweighs the status.
  expect(handleFormState(value, 'annaa', 'user', status)).toEqual(expected);
});

test('a code without a text of its own gets the general one', () => {
  expect(channelHandleErrorText('TAKEN')).toBe('Имя уже занято');
  // "constructor" is a name that plain objects inherit; a Map finds only the keys put into it.
  expect(channelHandleErrorText('constructor')).toBe('Не удалось сохранить имя');
});
