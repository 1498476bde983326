/*
 * Checks the two functions that turn a failed sign-in into a Russian text for the user. One table
 * goes through complaints about single form fields, where null means that there is no text to
 * show. The other goes through the limits set on a phone number, for a code by SMS or by call.
 */
import {
  CODE_CONFIRM_FALLBACK,
  CODE_REQUEST_FALLBACK,
  phoneLimitReason,
  platformAuthError,
} from './signInTexts';

const SHORT_NAME = 'Имя не подходит: слишком длинное или содержит недопустимые символы';

test.each([
  ['phone', 'error_disallowed', 'Аккаунт заблокирован'],
  ['phone', 'error_doesnt_match', null],
  ['code', 'error_exceed_limit', 'Превышено число попыток'],
  ['code', '', CODE_CONFIRM_FALLBACK],
  ['firstname', 'error_invalid_format_2', 'Имя содержит недопустимые символы'],
  ['name', 'error_too_long', SHORT_NAME],
  ['surname', 'error_invalid_format', 'Фамилия содержит недопустимые символы'],
  ['inviteKey', 'error_invalid_format', null],
])('the complaint about %s, %s', (key, message, text) => {
  expect(platformAuthError({ key, message })).toBe(text);
});

/**
 * Nothing stands in the way here, so each row below names just the limits that it changes.
 */
const open = { smsAllowed: true, callAllowed: true, inFraudulentPool: false, needCaptcha: false };

test.each([
  [{ inFraudulentPool: true }, 'sms', 'Номер временно заблокирован'],
  [{ needCaptcha: true }, 'sms', 'Код не отправлен: проверка «я не робот» не пройдена'],
  [{ needCaptcha: true }, 'call', CODE_REQUEST_FALLBACK],
  [{ smsAllowed: false }, 'sms', 'SMS для этого номера недоступны'],
  [{ callAllowed: false }, 'call', 'Звонок для этого номера недоступен'],
  [{ smsAllowed: false, callAllowed: false }, 'call', 'Отправка кода на этот номер недоступна'],
] as const)('with %j no code comes by %s', (limits, channel, text) => {
  // The rows hold only the start of some texts, because the full ones go on with advice on what to
  // do next.
  expect(phoneLimitReason({ ...open, ...limits }, channel)).toContain(text);
});
