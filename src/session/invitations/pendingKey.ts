/** The invitation key of a link that was opened before sign-in, until it is used. */
let pendingKey: string | null = null;

type Screen = 'entry' | 'register';

const reportedBy = new Set<Screen>();

export const setPendingInviteKey = (key: string) => {
  pendingKey = key;
  reportedBy.clear();
};

export const peekPendingInviteKey = () => pendingKey;

export const consumePendingInviteKey = () => {
  const key = pendingKey;
  pendingKey = null;
  reportedBy.clear();
  return key;
};

/** True once for each key and screen, so that a prefilled field is reported once. */
export const claimInvitePrefillReport = (screen: Screen) => {
  if (pendingKey === null || reportedBy.has(screen)) return false;
  reportedBy.add(screen);
  return true;
};
