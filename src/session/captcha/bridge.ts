import { asJsonOf, asOneOf, asOpenRecord, asText } from '@/lib/readers';

/** What the captcha's page tells the app. `data` is the token, for "captchaDidFinish". */
const asMessage = asJsonOf(
  asOpenRecord(
    {
      method: asOneOf(
        'captchaDidLoad',
        'captchaDidFinish',
        'challengeDidAppear',
        'challengeDidDisappear',
      ),
      data: asText,
    },
    'method',
  ),
);

/** Null for whatever else the page may send. */
export const parseCaptchaBridgeMessage = (text: string) => {
  const message = asMessage(text);
  return message ? { method: message.method, data: message.data ?? '' } : null;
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
