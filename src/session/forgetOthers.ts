import { insist } from '@/lib/keepTrying';
import { forgetUsersBut } from '@/lib/userStorage';
import { endPushesBut } from '@/notifications/registration/registration';
import { clearContactsSyncState } from '@/people/contacts/syncState';
import { discardAllFiles } from '@/platform/files/localFiles';
import type { AppThunk } from '@/store/types';

import { storedUser, userOfTabs } from './token';

/** What is kept without a name. The token that is stored at the start tells whose it is. */
const forgetUnnamed = (userId: number | null) => {
  let isOthers = userId === null;
  let hasFiles = true;
  return async () => {
    try {
      isOthers ||= (await storedUser()) !== userId;
    } catch (error) {
      // By the next try this user's own token is there. Whoever may be new is asked for their consent again.
      await clearContactsSyncState();
      throw error;
    }
    if (!isOthers) return;
    // Only once: later ones may be this user's.
    if (hasFiles) discardAllFiles();
    hasFiles = false;
    if (userId !== null || (await userOfTabs()) === null) await clearContactsSyncState();
  };
};

/**
 * Takes off the device what belongs to anybody but the user signed in now, if there is one, and ends their
 * pushes. What fails is tried again, at the latest with the next session or start. Never fails.
 */
export const forgetOthers = (): AppThunk<Promise<void>> => async (_dispatch, getState) => {
  const { userId } = getState().auth;
  const isWanted = () => getState().auth.userId === userId;
  const present = async () => userId ?? (await userOfTabs());
  await Promise.all([
    insist('forgetOthers.storage', async () => forgetUsersBut(await present()), isWanted),
    insist('forgetOthers.unnamed', forgetUnnamed(userId), isWanted),
    insist('forgetOthers.pushes', async () => endPushesBut(await present()), isWanted),
  ]);
};
