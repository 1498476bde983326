import { isRecord } from '@/lib/readers';
import { confirmed, signInRequest, type Outcome } from '@/lib/request';
import { cacheStorage } from '@/lib/storage';
import type { AppThunk } from '@/store/types';

import { applyToken, ensureAnonymous } from './connect';
import { inviteErrorMessage, inviteOnboardingKey } from './invitations/rules';
import {
  BAD_TOKEN,
  CODE_CONFIRM_FALLBACK,
  CODE_REQUEST_FALLBACK,
  NETWORK_ERROR,
  phoneLimitReason,
  platformAuthError,
  REGISTER_FALLBACK,
  type AuthFieldError,
  type CodeChannel,
} from './signInTexts';
import { authActions } from './slice';

const LIMITS_TIMEOUT_MS = 5000;

/** What the server allows this number now: codes by SMS, by a call, with or without a captcha. */
export const askLimits = async (phone: string) => {
  const options = { timeoutMs: LIMITS_TIMEOUT_MS };
  const { fields } = await signInRequest('getPhoneLimits', { data: { phone } }, options);
  return fields;
};

/** The first error is the only one that counts. */
const errorIn = ({ fields: { errors } }: Outcome): AuthFieldError | null => {
  const first: unknown = Array.isArray(errors) ? errors[0] : undefined;
  return isRecord(first) ? { key: String(first.key), message: String(first.message ?? '') } : null;
};

/** The token is the whole reply or one of its fields. */
const tokenIn = ({ raw, fields }: Outcome) => {
  const token = typeof raw === 'string' ? raw : fields.jwt;
  return typeof token === 'string' && token ? token : null;
};

/** True when the code is on its way; otherwise the reason stands in `auth.error`. */
export const requestCode =
  (phone: string, channel: CodeChannel = 'sms', captcha?: string): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    const fail = (text: string) => {
      dispatch(authActions.setError(text));
      return false;
    };
    if (!(await ensureAnonymous(dispatch))) return fail(NETWORK_ERROR);
    const data = { phone, extended: true } as const;
    const reply =
      channel === 'call'
        ? await signInRequest('checkPhoneByCall4', { data }, confirmed)
        : await signInRequest('checkPhone4', { data: { ...data, captcha } }, confirmed);
    if (reply.ok) {
      dispatch(authActions.codeRequested({ phone, mode: channel === 'call' ? 'CALL' : 'SMS' }));
      return true;
    }
    return fail(reply.refused ? await refusalText(reply, phone, channel) : NETWORK_ERROR);
  };

const refusalText = async (reply: Outcome, phone: string, channel: CodeChannel) => {
  const error = errorIn(reply);
  const text = error?.key === 'phone' ? platformAuthError(error) : null;
  if (text) return text;

  const { errors, smsAllowed, callAllowed, inFraudulentPool, needCaptcha } = await askLimits(phone);
  const isRefused = Array.isArray(errors) ? errors.length > 0 : !!errors;
  if (isRefused || typeof smsAllowed !== 'boolean' || typeof callAllowed !== 'boolean')
    return CODE_REQUEST_FALLBACK;
  const limits = {
    smsAllowed,
    callAllowed,
    inFraudulentPool: !!inFraudulentPool,
    needCaptcha: needCaptcha === true,
  };
  return phoneLimitReason(limits, channel);
};

type Submission =
  | { entered: true }
  /** `text` says what went wrong beside the server's own refusal. */
  | { entered: false; text: string | null; error: AuthFieldError | null };

/** Sends what should bring a token, and enters with it; only then the splash covers the screens. */
const submit =
  (
    phone: string,
    send: () => Promise<Outcome>,
    isAwaited = () => true,
  ): AppThunk<Promise<Submission>> =>
  async (dispatch, getState) => {
    dispatch(authActions.setPhase('authenticating'));
    const reply = await send();
    const { auth } = getState();
    // Another number has taken the place of this one, or has entered already.
    if (auth.jwt || auth.phone !== phone) return { entered: false, text: null, error: null };
    const token = isAwaited() && tokenIn(reply);
    if (token) {
      const entered = await dispatch(applyToken(token));
      return entered ? { entered } : { entered: false, text: BAD_TOKEN, error: null };
    }
    dispatch(authActions.setPhase('codeSent'));
    const text = reply.ok || reply.refused ? null : NETWORK_ERROR;
    return { entered: false, text, error: errorIn(reply) };
  };

type CodeVerdict =
  { verdict: 'ok' } | { verdict: 'needName' } | { verdict: 'error'; message: string };

/** Who has left the screen meanwhile, and so doesn't await the answer, isn't taken into the app by it. */
export const confirmCode =
  (phone: string, code: string, isAwaited?: () => boolean): AppThunk<Promise<CodeVerdict>> =>
  async (dispatch, getState) => {
    const { mode } = getState().auth;
    const send = () =>
      mode === 'CALL'
        ? signInRequest('ackPhoneByCall', { data: { phone, code } })
        : signInRequest('ackPhone2', { data: { phone, code, mode: 'SMS' } });
    const submission = await submit(phone, send, isAwaited)(dispatch, getState);
    if (submission.entered) return { verdict: 'ok' };
    const { text, error } = submission;
    // The code is right, but nobody has this number yet.
    if (error?.key === 'phone' && error.message === 'error_doesnt_match')
      return { verdict: 'needName' };
    return { verdict: 'error', message: text ?? platformAuthError(error) ?? CODE_CONFIRM_FALLBACK };
  };

export const registerWithName =
  (
    phone: string,
    code: string,
    name: string,
    surname?: string,
    inviteKey?: string,
  ): AppThunk<Promise<{ ok: true } | { ok: false; message: string }>> =>
  async (dispatch, getState) => {
    const data = {
      phone,
      code,
      name,
      mode: getState().auth.mode,
      surname: surname || undefined,
      inviteKey: inviteKey?.trim() || undefined,
    };
    const send = () => signInRequest('registerByPhone', { data });
    const submission = await submit(phone, send)(dispatch, getState);
    if (submission.entered) {
      const { userId } = getState().auth;
      if (userId) cacheStorage.set(inviteOnboardingKey(userId), 'pending').catch(() => undefined);
      return { ok: true };
    }
    const { text, error } = submission;
    const refusal = inviteErrorMessage(error?.message) ?? platformAuthError(error);
    return { ok: false, message: text ?? refusal ?? (error?.message || REGISTER_FALLBACK) };
  };
