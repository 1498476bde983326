/**
 * Turns a chat's error codes into one sentence for the user, with a general one to fall back on.
 */
const TEXTS = new Map([
  [
    'BLOCKED_BY_OPPONENT',
    'Пользователь добавил вас в чёрный список — отправка сообщений недоступна.',
  ],
  [
    'BLOCKED_BY_CURRENT_USER',
    'Вы добавили пользователя в чёрный список — отправка сообщений недоступна.',
  ],
  ['PHONE_NUMBER_NOT_VERIFIED', 'Подтвердите номер телефона, чтобы отправлять личные сообщения.'],
  [
    'OPPONENT_PHONE_NUMBER_NOT_VERIFIED',
    'Отправка личных сообщений этому пользователю недоступна.',
  ],
]);

/** Why nothing can be written: the first reason that has a text. */
export const describeChatErrors = (errors: readonly string[] = []) => {
  // The order of the errors decides, not that of the map. Unknown codes are passed over:
  // ['SOMETHING_NEW', 'BLOCKED_BY_CURRENT_USER'] gives the text of the second.
  const known = errors.find((code) => TEXTS.has(code));
  return (known && TEXTS.get(known)) ?? 'Вы не можете писать в этот чат.';
};
