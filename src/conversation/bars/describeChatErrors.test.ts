/*
 * Checks that the first known code in the list's order decides the text, and that unknown, empty
 * or missing errors get the general one.
 */
import { describeChatErrors } from './describeChatErrors';

test.each([
  [['PHONE_NUMBER_NOT_VERIFIED', 'BLOCKED_BY_OPPONENT'], /^Подтвердите номер/],
  [['SOMETHING_NEW', 'BLOCKED_BY_CURRENT_USER'], /^Вы добавили/],
  [['SOMETHING_NEW'], /^Вы не можете писать/],
  [[], /^Вы не можете писать/],
  [undefined, /^Вы не можете писать/],
])('%j', (errors, text) => expect(describeChatErrors(errors)).toMatch(text));
