import { config } from '@/lib/config';
import type { AppThunk } from '@/store/types';

import { ensureAnonymous } from '../connect';
import { askLimits } from '../signIn';

/** What the next code by SMS needs; without an answer it goes out without a captcha. */
export const captchaRequired =
  (phone: string): AppThunk<Promise<{ siteKey: string } | null>> =>
  async (dispatch) => {
    if (!(await ensureAnonymous(dispatch))) return null;
    const { needCaptcha, captchaSiteKey } = await askLimits(phone);
    if (needCaptcha !== true) return null;
    const isGiven = typeof captchaSiteKey === 'string' && captchaSiteKey !== '';
    return { siteKey: isGiven ? captchaSiteKey : config.smartCaptchaSiteKey };
  };
