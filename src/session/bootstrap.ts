import { AppState } from 'react-native';

import { restoreDeletions } from '@/messages/deletion';
import { restoreDrafts } from '@/messages/drafts/requests';
import { restoreOutbox } from '@/messages/outbox/restoreOutbox';
import type { AppThunk } from '@/store/types';
import { hydrateFromCache } from '@/sync/persistCache';

import { connectAuthenticated, ensureAnonymous } from './connect';
import { forgetOthers } from './forgetOthers';
import { authActions } from './slice';
import { loadSession } from './token';

const RETRY_MS = 3000;

/** A call may have started the app, and nobody is there who could sign in. */
const isUnseen = () => AppState.currentState !== 'active';

/** Restores the session at the start of the app, or prepares the sign-in. */
export const bootstrap =
  (isSecondTry = false): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const session = await loadSession();
    if (getState().auth.phase !== 'unknown') return;
    // Nobody signs in anew whose token is there; only the storage beside it tells whether they have logged out.
    if (session.status === 'unavailable' && (!isSecondTry || session.hasToken || isUnseen())) {
      // A return to the foreground doesn't wait for this.
      setTimeout(() => void dispatch(bootstrap(true)), RETRY_MS);
      return;
    }
    if (session.status !== 'session') {
      dispatch(authActions.tokenRestored(null));
      // Finishes a logout that the end of the app has cut short. What can't be read now may be a session
      // all the same, which the next start finds unless somebody signs in.
      if (session.status === 'none' && !session.hasExpired) void dispatch(forgetOthers());
      await ensureAnonymous(dispatch);
      return;
    }

    const { jwt, userId } = session;
    dispatch(authActions.tokenRestored({ jwt, userId }));
    await Promise.all([hydrateFromCache(dispatch, userId), dispatch(restoreDrafts())]);
    // In the chats that the cache has brought.
    await Promise.all([dispatch(restoreOutbox()), dispatch(restoreDeletions())]);
    void dispatch(forgetOthers());
    await dispatch(connectAuthenticated(jwt));
  };
