/** The username step, which the server asks new users to pass. */
import { confirmed, request } from '@/lib/request';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { authActions } from './slice';

/** Null when it is worth asking again; any other refusal lets the user in. */
export const needsOnboarding =
  (): AppThunk<Promise<boolean | null>> => async (dispatch, getState) => {
    const reply = await request('getOnboardingState', {}, confirmed);
    if (reply.retryable) return null;
    const needed = reply.ok && reply.fields.needsOnboarding === true;
    if (reply.ok) dispatch(authActions.setFreshProfile(reply.fields.freshProfile === true));
    dispatch(authActions.setNeedsOnboarding(needed));
    return needed;
  };

/** Whether the profile has been filled in since, say on another device. */
export const recheckFreshProfile = needed(() => async (dispatch, getState) => {
  if (!getState().auth.freshProfile) return true;
  const { ok, decided, fields } = await request('getOnboardingState', {}, confirmed);
  if (ok && fields.freshProfile !== true) dispatch(authActions.setFreshProfile(false));
  return decided;
});

/** Tells the server that the step was shown; it won't ask again. */
export const completeOnboarding = (): AppThunk<Promise<void>> => async () => {
  await request('completeOnboarding');
};

export const onboardingLeft = (): AppThunk => (dispatch) =>
  void dispatch(authActions.setNeedsOnboarding(false));
