import { isRecord } from '@/lib/readers';

/** What the captcha's page tells the app. */
const METHODS = [
  'captchaDidLoad',
  'captchaDidFinish',
  'challengeDidAppear',
  'challengeDidDisappear',
] as const;

export interface CaptchaMessage {
  method: (typeof METHODS)[number];
  /** The token, for "captchaDidFinish". */
  data: string;
}

/** Null for whatever else the page may send. */
export const parseCaptchaBridgeMessage = (text: string): CaptchaMessage | null => {
  let message: unknown;
  try {
    message = JSON.parse(text);
  } catch {
    return null;
  }
  const { method: name, data } = isRecord(message) ? message : {};
  const method = METHODS.find((known) => known === name);
  return method ? { method, data: typeof data === 'string' ? data : '' } : null;
};

const WIDGET_POLL_MS = 100;

/**
 * Runs in the captcha's page. The widget calls `NativeClient`; that it is drawn shows in its frame,
 * since `smartCaptcha` is there as soon as the service's own script has come.
 */
export const CAPTCHA_BRIDGE = `(() => {
  const post = (method, data = '') =>
    window.ReactNativeWebView.postMessage(JSON.stringify({ method, data }));
  window.NativeClient = {
    onGetToken: (token) => post('captchaDidFinish', token),
    onChallengeVisible: () => post('challengeDidAppear'),
    onChallengeHidden: () => post('challengeDidDisappear'),
  };
  const poll = setInterval(() => {
    if (!window.smartCaptcha || !document.querySelector('iframe')) return;
    clearInterval(poll);
    post('captchaDidLoad');
  }, ${WIDGET_POLL_MS});
})();
true;`;
