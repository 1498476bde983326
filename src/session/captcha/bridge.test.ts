/*
 * Pins down which page messages the parser lets through and how the captcha's address is built.
 */
import { parseCaptchaBridgeMessage } from './bridge';
import { captchaUrl } from './captchaUrl';

// Data that isn't text becomes '' and keeps the message; an unknown method voids it.
test.each([
  ['{"method":"captchaDidFinish","data":"abc"}', { method: 'captchaDidFinish', data: 'abc' }],
  ['{"method":"captchaDidLoad","data":5}', { method: 'captchaDidLoad', data: '' }],
  ['{"method":"openAccount","data":"abc"}', null],
  ['{"data":"abc"}', null],
  ['["captchaDidLoad"]', null],
  ['null', null],
  ['captchaDidLoad', null],
  ['', null],
])('the page says %s', (text, message) => {
  expect(parseCaptchaBridgeMessage(text)).toEqual(message);
});

// Unescaped, 'a&b=c' would read as the key 'a' and a parameter b.
test('a site key stays one value of the query', () => {
  const queryOf = (url: string) => Object.fromEntries(new URL(url).searchParams);
  expect(queryOf(captchaUrl('a&b=c', false))).toEqual({ sitekey: 'a&b=c', hl: 'ru' });
  expect(queryOf(captchaUrl('a', true))).toEqual({ sitekey: 'a', hl: 'ru', test: 'true' });
});
