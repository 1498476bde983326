import { insist } from '@/lib/keepTrying';
import { forgetUsersBut } from '@/lib/userStorage';
import { endPushesBut } from '@/notifications/registration/registration';
import { clearContactsSyncState } from '@/people/contacts/syncState';
import type { AppThunk } from '@/store/types';

import { storedUser } from './token';

/** It is kept without a name; the token that is stored at the start tells whose it is. */
const forgetContactsSync = (userId: number | null) => {
  let isOthers = userId === null;
  return async () => {
    isOthers ||= (await storedUser()) !== userId;
    if (isOthers) await clearContactsSyncState();
  };
};

/**
 * Takes off the device what belongs to anybody but the user signed in now, if there is one, and ends their
 * pushes. What fails is tried again, at the latest with the next session or start. Never fails.
 */
export const forgetOthers = (): AppThunk<Promise<void>> => async (_dispatch, getState) => {
  const { userId } = getState().auth;
  const isWanted = () => getState().auth.userId === userId;
  await Promise.all([
    insist('forgetOthers.storage', () => forgetUsersBut(userId), isWanted),
    insist('forgetOthers.contacts', forgetContactsSync(userId), isWanted),
    insist('forgetOthers.pushes', () => endPushesBut(userId), isWanted),
  ]);
};
