import { resetCallsOnLogout } from '@/calls/reset';
import { clearTimelineLoadMark } from '@/chats/timeline';
import { clearTypingSubscriptions } from '@/chats/typing/subscriptions';
import { Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { clearAllAssets } from '@/media/uploads/assets';
import { clearUnsavedDrafts } from '@/messages/drafts/unsaved';
import { clearOutbox } from '@/messages/outbox/outbox';
import { clearUnsent } from '@/messages/outbox/unsent';
import { clearNotificationsOnLogout } from '@/notifications/cleanup';
import {
  removePushReceiver,
  unregisterPushDevice,
} from '@/notifications/registration/registration';
import { clearContactsSyncState } from '@/people/contacts/syncState';
import { clearOnlineSubscriptions } from '@/people/online';
import { resetData } from '@/store/rootReducer';
import { endSession, outlivesSession } from '@/store/sameSession';
import type { AppThunk, SessionDispatch } from '@/store/types';
import { clearPersistCache } from '@/sync/persistCache';
import { clearMediaReadyCache } from '@/voice/mediaReady';

import { resetSessionPriming } from './priming';
import { authActions } from './slice';
import { clearToken } from './token';

const STEP_LIMIT_MS = 15_000;

/** A step that fails or hangs must not keep the rest of the session on the phone. */
const attempt = async (name: string, step: () => unknown) => {
  try {
    await withTimeout((async () => step())(), STEP_LIMIT_MS);
  } catch (error) {
    warnBg(`logout.${name}`, error);
  }
};

const closeSession = () => {
  Messenger.logout();
  endSession();
  resetSessionPriming();
};

const tearDown = async (dispatch: SessionDispatch, userId: number | null) => {
  // What talks to the server comes before the connection closes.
  const steps = {
    ...(userId !== null && {
      removePushReceiver: () => removePushReceiver(userId),
      unregisterPushDevice: () => unregisterPushDevice(userId),
    }),
    resetCallsOnLogout: () => dispatch(resetCallsOnLogout()),
    closeSession,
    // From here on no event can bring a notification or the number on the icon back.
    clearNotificationsOnLogout,
    clearOnlineSubscriptions,
    clearTimelineLoadMark,
    clearTypingSubscriptions,
    clearOutbox,
    clearUnsavedDrafts,
    clearUnsent,
    clearAllAssets,
    clearMediaReadyCache,
    clearContactsSyncState,
    clearPersistCache,
    clearToken,
  };
  for (const [name, step] of Object.entries(steps)) await attempt(name, step);
  // In one turn, so that nobody sees the old data signed out.
  await Promise.all([
    attempt('loggedOut', () => dispatch(authActions.loggedOut())),
    attempt('resetData', () => dispatch(resetData())),
  ]);
  if (!Messenger.getToken()) return;
  // Until the store was emptied, a return to the foreground could still connect anew.
  closeSession();
  await attempt('clearToken', clearToken);
};

let running: Promise<void> | null = null;

/** Ends the session on this device and leaves nothing of the user on it. Never fails. */
export const logout = () =>
  outlivesSession<Promise<void>>((dispatch, getState) => {
    // A second one, say because the server revokes the session too, could end the next user's.
    running ??= tearDown(dispatch, getState().auth.userId).finally(() => {
      running = null;
    });
    return running;
  });

/** The server admits this user only with an invitation key, which is redeemed with the same token. */
export const enterDenied = (): AppThunk => (dispatch) => {
  Messenger.logout();
  resetSessionPriming();
  dispatch(authActions.setPhase('inviteRequired'));
};
