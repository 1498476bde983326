import { Messenger } from '@/lib/messenger';
import type { AppThunk, SessionDispatch } from '@/store/types';

import { connectAuthenticated, ensureAnonymous } from '../connect';
import { NETWORK_ERROR, NO_SESSION } from '../signInTexts';
import { authActions } from '../slice';
import { getInviteConfig, redeemInviteKey } from './requests';
import { inviteErrorMessage } from './rules';

/** A key that nobody confirmed, or that is used by now, may have let this user in. */
const isAdmitted = async (dispatch: SessionDispatch, token: string, error: string) => {
  if (error !== 'NETWORK' && error !== 'INVITE_USED') return false;
  if (!(await ensureAnonymous(dispatch))) return false;
  const { decided, needsKey } = await getInviteConfig({ token, timeoutMs: 5000 });
  return decided && !needsKey;
};

/** Redeems the key for the user held at the gate; true when it was accepted. */
export const redeemAndEnter =
  (key: string): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const fail = (text: string) => {
      dispatch(authActions.setError(text));
      return false;
    };
    const { jwt } = getState().auth;
    if (!jwt) return fail(NO_SESSION);
    dispatch(authActions.setError(''));

    const redeem = async () => (await ensureAnonymous(dispatch)) && redeemInviteKey(jwt, key);
    let redeemed = await redeem();
    // A return to the app replaces the connection, which may swallow the key. Twice does no harm.
    if (redeemed && !redeemed.ok && redeemed.error === 'NETWORK') redeemed = await redeem();
    if (!redeemed) return fail(NETWORK_ERROR);
    if (!redeemed.ok && !(await isAdmitted(dispatch, jwt, redeemed.error)))
      return fail(inviteErrorMessage(redeemed.error) ?? 'Не удалось активировать ключ');

    await dispatch(connectAuthenticated(jwt));
    // A closed gate or a logout takes the token away; otherwise the connection was lost.
    const isLost = Messenger.getToken() !== null && !Messenger.isConnected();
    if (isLost) dispatch(authActions.setError(NETWORK_ERROR));
    return true;
  };
