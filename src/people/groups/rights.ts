import type { RoomRoleEntry } from '@/chats/types';
import type { RootState } from '@/store/types';

export type GroupRole = 'owner' | 'admin';

/** Only its author owns a group, whatever the entries say. */
export const groupRoleOf = (
  userId: number | null | undefined,
  author: number | undefined,
  roles: readonly RoomRoleEntry[] = [],
): GroupRole | null => {
  if (!userId) return null;
  if (userId === author) return 'owner';
  return roles.some((entry) => entry.userId === userId && entry.role === 'admin') ? 'admin' : null;
};

export const selectGroupRole =
  (roomId: number, userId: number | null) =>
  ({ chats }: RootState) =>
    groupRoleOf(userId, chats.rooms[roomId]?.author, chats.roomRoles[roomId]);

/** What somebody with the one role may do to a member with the other. */
export const rightsOver = (viewer: GroupRole | null, member: GroupRole | null) => ({
  changeRole: viewer === 'owner' && member !== 'owner',
  remove: (viewer === 'owner' && member !== 'owner') || (viewer === 'admin' && member === null),
});
