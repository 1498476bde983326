import { restoreDrafts } from '@/messages/drafts/requests';
import { restoreOutbox } from '@/messages/outbox/restoreOutbox';
import type { AppThunk } from '@/store/types';
import { hydrateFromCache } from '@/sync/persistCache';

import { connectAuthenticated, ensureAnonymous } from './connect';
import { authActions } from './slice';
import { loadSession } from './token';

/** Restores the session at the start of the app, or prepares the sign-in. */
export const bootstrap = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const session = await loadSession();
  // Unreadable storage is tried again when the app comes back to the foreground.
  if (session.status === 'unavailable' || getState().auth.phase !== 'unknown') return;
  if (session.status === 'none') {
    dispatch(authActions.tokenRestored(null));
    await ensureAnonymous(dispatch);
    return;
  }

  const { jwt, userId } = session;
  dispatch(authActions.tokenRestored({ jwt, userId }));
  await Promise.all([hydrateFromCache(dispatch, userId), dispatch(restoreDrafts())]);
  // Into the chats that the cache has brought.
  await dispatch(restoreOutbox());
  await dispatch(connectAuthenticated(jwt));
};
