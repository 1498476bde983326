/*
 * Checks which wording is chosen for each combination of chat type and flags, before and after a
 * deletion.
 */
import { deleteChatConfirm, deleteChatDone } from './texts';

test('the question says whose messages go', () => {
  const ask = (...[type, forBoth, isSaved]: ['user' | 'bot', boolean, boolean?]) =>
    deleteChatConfirm(type, forBoth, 'Анна', isSaved).message;
  // The saved chat takes precedence even though both sides are asked for.
  expect(ask('user', true, true)).toContain('Все сообщения в «Анна»');
  expect(ask('bot', true)).toContain('бот не сможет писать вам');
  expect(ask('user', true)).toContain('у вас и у Анна');
  expect(ask('user', false)).toContain('только у вас');
});

test('only a plain no means that the other side kept the chat', () => {
  expect(deleteChatDone(true, false, 'Анна').title).toBe('Чат удалён только у вас');
  // Silence from the server isn't reported as a failure, nor is a kept copy that nobody asked to
  // delete.
  expect(deleteChatDone(true, null, 'Анна')).toEqual({ title: 'Чат удалён' });
  expect(deleteChatDone(false, false, 'Анна')).toEqual({ title: 'Чат удалён' });
});
