/*
 * Checks that a hyphen is dropped only from nine characters, and only one: 'ab-cd-234' still holds
 * its second and fails, as do 0, L and anything but a string.
 */
import { inviteKeyFromCode } from './inviteKeyFromCode';

test.each([
  ['ABCD2345', 'ABCD2345'],
  ['abcd-2345', 'ABCD2345'],
  ['a-bcd2345', 'ABCD2345'],
  ['abcd23456', null],
  ['ab-cd-234', null],
  ['abcd-234', null],
  ['ABCD2340', null],
  ['ABCD234L', null],
  ['', null],
  [undefined, null],
  [['ABCD2345', 'ABCD2345'], null],
])('%j', (code, key) => expect(inviteKeyFromCode(code)).toBe(key));
