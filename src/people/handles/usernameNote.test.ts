/*
 * Checks which single note a username field shows for a value, a status and a failed save.
 */
import { handleFormState } from './rules';
import { usernameNote } from './usernameNote';

/**
 * The local error comes from the real rules with "annaa" as the starting value, so the rows
 * needn't state it. Only the text is compared, not the color; no note gives undefined.
 */
const noteFor = (value: string, status = 'idle', failure: string | null = null) => {
  const { localError } = handleFormState(value, 'annaa', 'user', status);
  return usernameNote({ value, status, localError, failure }, { countsMissing: true })?.[0];
};

test.each([
  ['', 'idle', null, undefined],
  ['annaa', 'idle', null, undefined],
  ['an', 'idle', null, 'Минимум 5 символов — ещё 3 символа'],
  ['anna', 'idle', null, 'Минимум 5 символов — ещё 1 символ'],
  ['anna__b', 'idle', null, 'Латиница, цифры и «_»; начинается с буквы, без «__» и «_» на конце'],
  ['annab', 'checking', null, 'Проверяем…'],
  ['annab', 'available', null, 'Свободно'],
  ['annab', 'TAKEN', null, 'Уже занято'],
  ['annab', 'NEW_REASON', null, 'NEW_REASON'],
  ['annab', 'unchecked', null, undefined],
  ['annab', 'available', 'NETWORK', 'Нет связи с сервером'],
])('“%s” (%s, failed with %s)', (value, status, failure, note) => {
  // The last row proves the order: a failed save hides "Свободно".
  expect(noteFor(value, status, failure)).toBe(note);
});
