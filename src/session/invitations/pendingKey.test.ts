import {
  claimInvitePrefillReport,
  consumePendingInviteKey,
  peekPendingInviteKey,
  setPendingInviteKey,
} from './pendingKey';

test('each screen reports a remembered key once', () => {
  expect(claimInvitePrefillReport('entry')).toBe(false);
  setPendingInviteKey('AAAA2222');
  const claims = (['entry', 'entry', 'register'] as const).map(claimInvitePrefillReport);
  expect(claims).toEqual([true, false, true]);
  setPendingInviteKey('BBBB3333');
  expect(claimInvitePrefillReport('entry')).toBe(true);
  expect(consumePendingInviteKey()).toBe('BBBB3333');
  expect(peekPendingInviteKey()).toBeNull();
  expect(claimInvitePrefillReport('register')).toBe(false);
});
