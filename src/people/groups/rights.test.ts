/*
 * Checks who counts as owner or admin of a group, and what each role may do to members with
 * another.
 */
import { groupRoleOf, rightsOver } from './rights';

test('ownership comes from the author alone', () => {
  const roles = [
    { userId: 1, role: 'admin' },
    { userId: 2, role: 'admin' },
    { userId: 3, role: 'owner' },
  ];
  // User 1 is listed as admin but is the author, so ownership wins. User 3 is listed as owner
  // without being the author and gets no role at all.
  expect([1, 2, 3, 4, null].map((userId) => groupRoleOf(userId, 1, roles))).toEqual([
    'owner',
    'admin',
    null,
    null,
    null,
  ]);
  // A missing user and a missing author must not be taken for the same person.
  expect(groupRoleOf(null, undefined, roles)).toBeNull();
});

test.each([
  ['owner', 'owner', { changeRole: false, remove: false }],
  ['owner', 'admin', { changeRole: true, remove: true }],
  ['owner', null, { changeRole: true, remove: true }],
  ['admin', 'owner', { changeRole: false, remove: false }],
  ['admin', 'admin', { changeRole: false, remove: false }],
  ['admin', null, { changeRole: false, remove: true }],
  [null, null, { changeRole: false, remove: false }],
] as const)('%s may do to %s: %j', (viewer, member, rights) =>
  expect(rightsOver(viewer, member)).toEqual(rights),
);
