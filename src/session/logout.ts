import { resetCallsOnLogout } from '@/calls/control/reset';
import { Messenger } from '@/lib/messenger';
import { forgetChanges } from '@/lib/untilAnswered';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { clearNotificationsOnLogout } from '@/notifications/cleanup';
import { endPushesBut, removePushReceiver } from '@/notifications/registration/registration';
import { resetData } from '@/store/rootReducer';
import { endSession, outlivesSession } from '@/store/sameSession';
import type { AppThunk, SessionDispatch } from '@/store/types';

import { forgetOthers } from './forgetOthers';
import { resetSessionPriming } from './priming';
import { authActions } from './slice';
import { isSettledElsewhere, leaveToken, tokenLeft } from './token';

const STEP_LIMIT_MS = 15_000;

/** A step that fails or hangs must not keep the rest of the session on the phone. */
const attempt = async (name: string, step: () => unknown) => {
  try {
    await withTimeout((async () => step())(), STEP_LIMIT_MS);
  } catch (error) {
    warnBg(`logout.${name}`, error);
  }
};

/**
 * What talks to the server comes before the connection closes; without one, nobody waits for it. The pushes
 * are the device's.
 */
const tellServer = (dispatch: SessionDispatch, userId: number | null, hasPushes: boolean) =>
  Promise.all([
    attempt('resetCallsOnLogout', () => dispatch(resetCallsOnLogout())),
    ...(hasPushes && userId !== null && Messenger.isConnected()
      ? [
          attempt('removePushReceiver', () => removePushReceiver(userId)),
          attempt('endPushes', () => endPushesBut(null)),
        ]
      : []),
  ]);

const leave = async (dispatch: SessionDispatch, userId: number | null) => {
  // Then the device may be somebody else's by now.
  const isSettled = await isSettledElsewhere(userId);
  if (!isSettled) await attempt('leaveToken', leaveToken);
  await tellServer(dispatch, userId, !isSettled);
  // All in one turn: nobody sees the old data signed out, or types into it. What other modules keep of the user
  // goes with the session: see `atLogout`.
  const steps = {
    disconnect: () => Messenger.logout(),
    endSession,
    // Of `lib`, which knows of no logouts.
    forgetChanges,
    loggedOut: () => dispatch(authActions.loggedOut()),
    resetData: () => dispatch(resetData()),
    tokenLeft,
  };
  for (const [name, step] of Object.entries(steps)) void attempt(name, step);
};

let leaving: Promise<void> | null = null;

/** Ends the session on this device and leaves nothing of the user on it. Never fails. */
export const logout = () =>
  outlivesSession<Promise<void>>(async (dispatch, getState) => {
    // A second one, say because the server revokes the session too, could end the next user's.
    leaving ??= leave(dispatch, getState().auth.userId).finally(() => {
      leaving = null;
    });
    await leaving;
    await Promise.all([
      attempt('clearNotifications', clearNotificationsOnLogout),
      attempt('forgetOthers', () => dispatch(forgetOthers())),
    ]);
  });

/** The server admits this user only with an invitation key, which is redeemed with the same token. */
export const enterDenied = (): AppThunk => (dispatch) => {
  Messenger.logout();
  resetSessionPriming();
  dispatch(authActions.setPhase('inviteRequired'));
};
