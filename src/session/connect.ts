import { loadMyChannels } from '@/channels/requests';
import { captureError } from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { signInNotice } from '@/lib/request';
import { restoreDeletions } from '@/messages/deletion';
import { restoreDrafts } from '@/messages/drafts/requests';
import { restoreOutbox } from '@/messages/outbox/restoreOutbox';
import { restorePushPreference } from '@/notifications/registration/registration';
import { connectionActions } from '@/store/connectionSlice';
import type { AppThunk, SessionDispatch } from '@/store/types';

import { forgetOthers } from './forgetOthers';
import { getInviteConfig } from './invitations/requests';
import { isSessionPrimed, markSessionPrimed } from './priming';
import { BAD_TOKEN } from './signInTexts';
import { authActions } from './slice';
import { decodeJwt, saveToken } from './token';

const INVITE_PROBE_TIMEOUT_MS = 5000;

/**
 * For the requests that come before a session; false when there is no connection to be had, on which
 * a request would only wait for its time to run out.
 */
export const ensureAnonymous = async (dispatch: SessionDispatch) => {
  if (Messenger.isConnected()) return true;
  dispatch(connectionActions.setStatus('connecting'));
  try {
    await Messenger.connectAnonymous();
    return true;
  } catch (error) {
    dispatch(connectionActions.setStatus('error'));
    captureError(error, 'socket');
    return false;
  }
};

/** Connects as the user. Every connection that opens stores its token and sets up the session. */
export const connectAuthenticated =
  (token: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(connectionActions.setStatus('connecting'));
    try {
      await Messenger.authenticated(token);
    } catch (error) {
      // A logout or a closed gate has ended the attempt; nothing is wrong with the connection.
      if (!Messenger.getToken()) return;
      dispatch(connectionActions.setStatus('error'));
      captureError(error, 'auth');
    }
  };

/** Enters the session of a token that the server has just issued; false when it can't be read. */
export const applyToken =
  (token: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const claims = decodeJwt(token);
    if (!claims) {
      // Back to the screens that show the text; the splash would cover it for ever.
      dispatch(authActions.setPhase('codeSent'));
      dispatch(authActions.setError(BAD_TOKEN));
      return false;
    }
    dispatch(authActions.tokenReceived({ jwt: token, userId: claims.user, role: claims.role }));
    void dispatch(forgetOthers());

    const [{ needsKey }] = await Promise.all([
      getInviteConfig({ token, timeoutMs: INVITE_PROBE_TIMEOUT_MS }),
      // From before the last token expired.
      dispatch(restoreDrafts()),
      dispatch(restoreOutbox()),
      dispatch(restoreDeletions()),
    ]);
    if (needsKey) dispatch(authActions.setPhase('inviteRequired'));
    else await dispatch(connectAuthenticated(token));
    return true;
  };

/** What each session asks for once. Does nothing without a connection of its own to ask on. */
export const primeSessionOnce = (): AppThunk => (dispatch, getState) => {
  const { jwt, userId } = getState().auth;
  if (isSessionPrimed() || !jwt || userId === null || !Messenger.getConnectedToken()) return;
  markSessionPrimed();
  void dispatch(loadMyChannels());
  void dispatch(restorePushPreference(userId));
};

/** The server renews the token of a running session. */
export const applyExtendedToken =
  (token: string): AppThunk =>
  (dispatch, getState) => {
    // One that doesn't belong to this user would lock them out at the next start.
    if (decodeJwt(token)?.user !== getState().auth.userId) return;
    dispatch(authActions.tokenExtended(token));
    void saveToken(token);
    Messenger.updateToken(token);
    signInNotice('setToken', { data: { token } });
  };
