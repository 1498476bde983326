/** Which loaded messages may have changed while nobody listened, and haven't been compared since. */
import type { ChatKey } from '@/store/chatKey';

const doubted = new Map<ChatKey, Set<number>>();

export const forgetDoubts = () => doubted.clear();

/** Pages that were asked for before go on with the old doubts. */
export const doubtAll = (key: ChatKey, ids: readonly number[]) =>
  doubted.set(key, new Set(ids.filter((id) => id > 0)));

export const doubtsOf = (key: ChatKey): Set<number> => doubted.get(key) ?? new Set();
