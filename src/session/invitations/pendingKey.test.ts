/*
 * Follows an invitation key from being remembered to being used. The key lives in the module, so
 * the tests share it, and the first one relies on none being set.
 */
import {
  claimInvitePrefillReport,
  consumePendingInviteKey,
  onPendingInviteKey,
  peekPendingInviteKey,
  setPendingInviteKey,
} from './pendingKey';

test('each screen reports a remembered key once', () => {
  expect(claimInvitePrefillReport('entry')).toBe(false);
  setPendingInviteKey('AAAA2222');
  const claims = (['entry', 'entry', 'register'] as const).map(claimInvitePrefillReport);
  expect(claims).toEqual([true, false, true]);
  // A new key forgets who has reported, so 'entry' may claim again.
  setPendingInviteKey('BBBB3333');
  expect(claimInvitePrefillReport('entry')).toBe(true);
  expect(consumePendingInviteKey()).toBe('BBBB3333');
  expect(peekPendingInviteKey()).toBeNull();
  // 'register' never claimed this key, but none is left.
  expect(claimInvitePrefillReport('register')).toBe(false);
});

test('an open screen hears of a key and of its use', () => {
  const heard: (string | null)[] = [];
  const stop = onPendingInviteKey(() => heard.push(peekPendingInviteKey()));
  setPendingInviteKey('AAAA2222');
  consumePendingInviteKey();
  stop();
  setPendingInviteKey('BBBB3333');
  expect(heard).toEqual(['AAAA2222', null]);
});
