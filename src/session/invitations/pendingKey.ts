import { createListeners } from '@/lib/listeners';

/** The invitation key of a link that was opened before sign-in, until it is used. */
let pendingKey: string | null = null;

type Screen = 'entry' | 'register';

const reportedBy = new Set<Screen>();
const { subscribe, tell } = createListeners();

const put = (key: string | null) => {
  pendingKey = key;
  reportedBy.clear();
  tell();
};

export const setPendingInviteKey = (key: string) => put(key);

export const peekPendingInviteKey = () => pendingKey;

/** Given a key, it takes only that one: a link may have brought another one meanwhile. */
export const consumePendingInviteKey = (key = pendingKey) => {
  if (key === pendingKey) put(null);
  return key;
};

/** Hears of every change, for screens that are already open when a link brings a key. */
export const onPendingInviteKey = subscribe;

/** True once for each key and screen, so that a prefilled field is reported once. */
export const claimInvitePrefillReport = (screen: Screen) => {
  if (pendingKey === null || reportedBy.has(screen)) return false;
  reportedBy.add(screen);
  return true;
};
