/*
 * Typed keys lose separators and foreign letters and come out in groups.
 */
import { formatInviteCode } from './rules';

test.each([
  ['ab cd-ef gh', 'ABCD-EFGH'],
  ['abcdefghj', 'ABCD-EFGH-J'],
  ['ключ 22', '22'],
  ['', ''],
])('the key "%s" reads as "%s"', (typed, shown) => {
  expect(formatInviteCode(typed)).toBe(shown);
});
