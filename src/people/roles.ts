import { isRecord } from '@/lib/readers';

interface RoleEntry<Role> {
  userId: number;
  role: Role;
}

const isEntry = (entry: unknown) =>
  isRecord(entry) && typeof entry.userId === 'number' && typeof entry.role === 'string';

/** The staff of a group or channel in a reply; null when it holds none. */
export const rolesIn = <Role extends string>({ roles }: { readonly roles?: unknown }) =>
  Array.isArray(roles) ? (roles.filter(isEntry) as RoleEntry<Role>[]) : null;
