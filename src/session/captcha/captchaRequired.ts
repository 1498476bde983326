import { config } from '@/lib/config';
import type { AppThunk } from '@/store/types';

import { ensureAnonymous } from '../connect';
import { askLimits } from '../signIn';
import { NETWORK_ERROR } from '../signInTexts';
import { authActions } from '../slice';

/**
 * What the next code by SMS needs; without an answer it goes out without a captcha. "offline" when no server can be
 * reached: it stands in `auth.error`, and another try would only take as long once more.
 */
export const captchaRequired =
  (phone: string): AppThunk<Promise<{ siteKey: string } | null | 'offline'>> =>
  async (dispatch) => {
    if (!(await ensureAnonymous(dispatch))) {
      dispatch(authActions.setError(NETWORK_ERROR));
      return 'offline';
    }
    const { needCaptcha, captchaSiteKey } = await askLimits(phone);
    if (needCaptcha !== true) return null;
    const isGiven = typeof captchaSiteKey === 'string' && captchaSiteKey !== '';
    return { siteKey: isGiven ? captchaSiteKey : config.smartCaptchaSiteKey };
  };
