/** What the screens say when a sign-in fails. */
export const NETWORK_ERROR = 'Нет соединения с сервером. Проверьте интернет и попробуйте снова.';
export const CODE_REQUEST_FALLBACK = 'Не удалось отправить код. Попробуйте позже.';
export const CAPTCHA_UNAVAILABLE =
  'Не удалось загрузить проверку «я не робот». Нажмите «Позвонить вместо SMS» или попробуйте позже.';
export const CODE_CONFIRM_FALLBACK = 'Неверный код';
export const REGISTER_FALLBACK = 'Регистрация не удалась';
export const BAD_TOKEN = 'Некорректный токен';
export const NO_SESSION = 'Сессия не найдена, войдите заново';

export type CodeChannel = 'sms' | 'call';

/** `key` names the field at fault. */
export interface AuthFieldError {
  key: string;
  message: string;
}

interface PhoneLimits {
  smsAllowed: boolean;
  callAllowed: boolean;
  /** Blocked for suspicious activity. */
  inFraudulentPool: boolean;
  needCaptcha: boolean;
}

/** Why a code wasn't sent. */
export const phoneLimitReason = (limits: PhoneLimits, channel: CodeChannel) => {
  const { smsAllowed, callAllowed, inFraudulentPool, needCaptcha } = limits;
  // Tested first, so a blocked number gets this text even when its channels are closed or a
  // captcha is due.
  if (inFraudulentPool)
    return 'Номер временно заблокирован из-за подозрительной активности. Попробуйте позже.';
  // The channel asked for is open, so its closure can't be the reason. A missing captcha explains
  // only a failed SMS: with `needCaptcha` and 'call' the result is the general fallback.
  if (channel === 'sms' ? smsAllowed : callAllowed) {
    return needCaptcha && channel === 'sms'
      ? 'Код не отправлен: проверка «я не робот» не пройдена. Нажмите «Получить код» ещё раз.'
      : CODE_REQUEST_FALLBACK;
  }
  // Only a closed channel gets this far. Both are tested before the texts below, since each of
  // those sends the user to the other channel.
  if (!smsAllowed && !callAllowed)
    return 'Отправка кода на этот номер недоступна. Попробуйте позже.';
  return channel === 'sms'
    ? 'SMS для этого номера недоступны. Нажмите «Позвонить вместо SMS».'
    : 'Звонок для этого номера недоступен. Попробуйте получить код по SMS.';
};

/**
 * Looked up by the whole message, so 'error_invalid_format_2' finds nothing here, though it counts
 * as bad characters in a name.
 */
const phoneErrors = new Map([
  ['error_disallowed', 'Аккаунт заблокирован'],
  ['error_uniqueness_violated', 'Этот номер уже зарегистрирован — войдите вместо регистрации'],
  ['error_invalid_format', 'Неверный формат номера'],
]);

/**
 * Null comes back for no error, for a field not listed and for a phone message outside the map, so
 * a caller has to handle it. Complaints about the code or a name give a text whatever their
 * message is.
 */
export const platformAuthError = (error: AuthFieldError | null) => {
  if (!error) return null;
  const { key, message } = error;
  // A prefix is enough, which lets variants with a suffix such as '_2' through.
  const hasBadCharacters = message.startsWith('error_invalid_format');
  switch (key) {
    case 'phone':
      return phoneErrors.get(message) ?? null;
    case 'code':
      return message === 'error_exceed_limit' ? 'Превышено число попыток' : CODE_CONFIRM_FALLBACK;
    case 'name':
    case 'firstname':
      return hasBadCharacters
        ? 'Имя содержит недопустимые символы'
        : 'Имя не подходит: слишком длинное или содержит недопустимые символы';
    case 'lastname':
    case 'surname':
      return hasBadCharacters
        ? 'Фамилия содержит недопустимые символы'
        : 'Фамилия не подходит: слишком длинная или содержит недопустимые символы';
    default:
      return null;
  }
};
