import { Messenger } from '@/lib/messenger';
import type { AppThunk, SessionDispatch } from '@/store/types';

import { connectAuthenticated, ensureAnonymous } from '../connect';
import { NETWORK_ERROR, NO_SESSION } from '../signInTexts';
import { authActions } from '../slice';
import { getInviteConfig, redeemInviteKey } from './requests';
import { inviteErrorMessage } from './rules';

/** Undefined when nobody can tell. */
const isAdmitted = async (dispatch: SessionDispatch, token: string) => {
  if (!(await ensureAnonymous(dispatch))) return undefined;
  const { decided, needsKey } = await getInviteConfig({ token, timeoutMs: 5000 });
  return decided ? !needsKey : undefined;
};

/** Undefined without a connection. */
const redeem = async (
  dispatch: SessionDispatch,
  token: string,
  key: string,
  isAgain = false,
): Promise<Awaited<ReturnType<typeof redeemInviteKey>> | undefined> => {
  if (!(await ensureAnonymous(dispatch))) return undefined;
  const answer = await redeemInviteKey(token, key);
  const isUnheard = !answer.ok && answer.error === 'NETWORK';
  // A key that nobody confirmed, or that is used by now, may have let this user in.
  if (answer.ok || !(isUnheard || answer.error === 'INVITE_USED')) return answer;
  const admitted = await isAdmitted(dispatch, token);
  if (admitted) return { ok: true };
  // A return to the app replaces the connection, and the key may have got lost with it.
  return isUnheard && admitted === false && !isAgain ? redeem(dispatch, token, key, true) : answer;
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

    const redeemed = await redeem(dispatch, jwt, key);
    if (!redeemed) return fail(NETWORK_ERROR);
    if (!redeemed.ok) {
      return fail(inviteErrorMessage(redeemed.error) ?? 'Не удалось активировать ключ');
    }

    await dispatch(connectAuthenticated(jwt));
    // A closed gate or a logout takes the token away; otherwise the connection was lost.
    const isLost = Messenger.getToken() !== null && !Messenger.isConnected();
    if (isLost) dispatch(authActions.setError(NETWORK_ERROR));
    return true;
  };
