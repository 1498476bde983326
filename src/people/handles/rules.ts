/**
 * Decides which handles are well formed, what a handle field may do, and which text stands for an
 * error code. Typed text is first reduced by sanitizeHandleInput, then judged by handleError,
 * whose result handleFormState joins with the status of the server's check. Messages for the user
 * come either from these local checks or from the two maps of codes, which word the same code
 * differently for usernames and channels.
 */
export type HandleKind = 'user' | 'bot' | 'channel';

export const HANDLE_MIN_LEN = 5;
const HANDLE_MAX_LEN = 32;

/**
 * The lookahead refuses "__" anywhere; the rest wants a letter first and a letter or digit last.
 * "an_na" passes, "anna_" and "1anna" don't.
 */
const WELL_FORMED = /^(?!.*__)[a-z][a-z0-9_]*[a-z0-9]$/;

/**
 * Foreign characters go before the cut, so they don't use up the 32 places: "Anna.1" becomes
 * "anna1".
 */
export const sanitizeHandleInput = (text: string) =>
  text
    .replace(/[^A-Za-z0-9_]/g, '')
    .toLowerCase()
    .slice(0, HANDLE_MAX_LEN);

const normalizeHandle = (text: string) => text.trim().toLowerCase();

/**
 * Gives the first broken rule, or null. Length comes before form, so "_an" is told about 5
 * characters, not about its underscore.
 */
export const handleError = (text: string, kind: HandleKind): string | null => {
  const handle = normalizeHandle(text);
  if (!handle) return 'Введите имя';
  if (handle.length < HANDLE_MIN_LEN) return `Минимум ${HANDLE_MIN_LEN} символов`;
  if (handle.length > HANDLE_MAX_LEN) return `Максимум ${HANDLE_MAX_LEN} символа`;
  if (!WELL_FORMED.test(handle)) {
    return 'Латиница, цифры и «_»; начинается с буквы, без «__» и «_» на конце';
  }
  // The underscore counts: "annabot" is no bot handle and is fine for a user.
  const isBotHandle = handle.endsWith('_bot');
  if (kind === 'bot') return isBotHandle ? null : 'Имя бота должно заканчиваться на «_bot»';
  return isBotHandle ? 'Окончание «_bot» зарезервировано за ботами' : null;
};

export const botHandleError = (handle: string) => handleError(handle, 'bot');

/**
 * Where the check of a handle field stands: "idle", "checking", "available", "unchecked" (nobody
 * answered; the server decides on saving), or the code that says why the handle can't be had.
 */
export type HandleStatus = string;

const WITHOUT_REASON: HandleStatus[] = ['idle', 'checking', 'available', 'unchecked'];

export const handleStatusReason = (status: HandleStatus) =>
  WITHOUT_REASON.includes(status) ? null : status;

export const handleFormState = (
  value: string,
  initial: string,
  kind: HandleKind,
  status: HandleStatus,
) => {
  const dirty = value !== initial;
  // An emptied field shows no error, though handleError has one for it; its status "idle" is what
  // keeps it from being saved.
  const localError = dirty && value ? handleError(value, kind) : null;
  const canSave = dirty && !localError && (status === 'available' || status === 'unchecked');
  return { dirty, localError, canSave };
};

const USERNAME_ERRORS = new Map([
  ['INVALID', 'Латиница, цифры и _, 5–32 символа, начиная с буквы — без _ в конце и подряд'],
  ['RESERVED', 'Это имя зарезервировано'],
  ['BOT_SUFFIX', 'Суффикс _bot — только для ботов'],
  ['RATE_LIMITED', 'Слишком много проверок подряд — подождите минуту'],
  ['TAKEN', 'Уже занято'],
  ['NETWORK', 'Нет связи с сервером'],
  ['UNAUTHORIZED', 'Сессия истекла — перезайдите в приложение'],
  ['INTERNAL', 'Сервер временно недоступен, попробуйте ещё раз'],
  ['UNKNOWN', 'Не удалось сохранить'],
]);

/**
 * An unknown code is shown as it is, unlike in channelHandleErrorText, which has a general
 * sentence for it.
 */
export const usernameErrorText = (code: string) => USERNAME_ERRORS.get(code) ?? code;

const CHANNEL_ERRORS = new Map([
  ['INVALID', 'Недопустимое имя'],
  ['RESERVED', 'Это имя зарезервировано'],
  ['BOT_SUFFIX', 'Окончание «_bot» зарезервировано за ботами'],
  ['TAKEN', 'Имя уже занято'],
  ['CONFLICT', 'Имя только что заняли — попробуйте другое'],
  ['FORBIDDEN', 'Менять имя канала может только владелец или администратор'],
  ['CHANNEL_NOT_FOUND', 'Канал не найден — возможно, он удалён'],
  ['UNAUTHORIZED', 'Сессия истекла — перезайдите в приложение'],
  ['INTERNAL', 'Сервер временно недоступен'],
  ['NETWORK', 'Нет связи с сервером'],
]);

export const channelHandleErrorText = (code: string) =>
  CHANNEL_ERRORS.get(code) ?? 'Не удалось сохранить имя';
