import { isEqual } from '@/lib/isEqual';
import { asFlag, asNumber, asOpenRecord, asText, clearable } from '@/lib/readers';
import type { KeyMap } from '@/store/keyMap';

import type { User } from './types';

export type UserMap = KeyMap<number, User>;

/** Whatever the fields, they have their types; even the id may be missing. */
export const asUserFields = asOpenRecord({
  id: asNumber,
  name: clearable(asText),
  avatar: clearable(asText),
  avatarLarge: clearable(asText),
  handle: clearable(asText),
  phone: clearable(asText),
  isPhoneVerified: clearable(asFlag),
  career: clearable(asText),
});

/**
 * Lays the fields of a record over what is known of that user. Most records bring nothing new, and
 * then the known one stays the same object, so that nothing is drawn again. The key stands in for a
 * missing id; a record without a usable one is skipped.
 */
const mergeUser = (users: UserMap, received: unknown, key?: string): UserMap => {
  const record = asUserFields(received);
  if (!record) return users;
  const id = record.id ?? Number(key);
  if (!Number.isFinite(id)) return users;
  const known = users.get(id);
  const merged: User = { ...known, ...record, id };
  // The large photo is the small one's.
  const isSamePhoto = !!merged.avatar && merged.avatar === known?.avatar;
  if (!isSamePhoto && !record.avatarLarge) delete merged.avatarLarge;
  return known && isEqual(known, merged) ? users : users.set(id, merged);
};

/** Takes a list of users or a map by id, as it came from the server or the cache. */
export const mergeUsers = (users: UserMap, records: unknown): UserMap =>
  Array.isArray(records)
    ? records.reduce<UserMap>((all, record) => mergeUser(all, record), users)
    : Object.entries(records ?? {}).reduce<UserMap>(
        (all, [key, record]) => mergeUser(all, record, key),
        users,
      );
