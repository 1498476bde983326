/** Which loaded messages may have changed while nobody listened, and haven't been compared since. */
import type { ChatKey } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';

const doubted = new Map<ChatKey, Set<number>>();
atLogout('doubts', () => doubted.clear());

/** Pages that were asked for before go on with the old doubts. */
export const doubtAll = (key: ChatKey, ids: readonly number[]) =>
  doubted.set(key, new Set(ids.filter((id) => id > 0)));

export const doubtsOf = (key: ChatKey): Set<number> => doubted.get(key) ?? new Set();
