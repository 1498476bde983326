/*
 * Turns a failed request into a text for the user. A message from the server comes first, then the
 * text for its code, then a general one. A blank message counts as none.
 */
import { asText } from '@/lib/readers';
import type { Outcome } from '@/lib/request';

/**
 * Shown for codes that the table below doesn't have.
 */
const INTERNAL = 'Не удалось сохранить. Попробуйте ещё раз.';

/**
 * Keyed by the code of the outcome.
 */
const TEXTS = new Map([
  ['NAME_TOO_LONG', 'Имя слишком длинное (до 100 символов)'],
  ['LASTNAME_TOO_LONG', 'Фамилия слишком длинная (до 100 символов)'],
  ['DESCRIPTION_TOO_LONG', 'Слишком длинное «о себе» (до 1000 символов)'],
  ['CAREER_TOO_LONG', 'Слишком длинно (до 200 символов)'],
  ['LOGO_TOO_LONG', 'Ссылка на фото слишком длинная'],
  ['BAD_LOGO', 'Не удалось прикрепить фото'],
  ['BAD_BIRTHDAY', 'Неверная дата рождения'],
  ['BAD_IS_MALE', 'Неверно указан пол'],
  ['EMPTY_PAYLOAD', 'Нет изменений для сохранения'],
  ['UNAUTHORIZED', 'Требуется авторизация'],
  ['NETWORK', 'Нет связи с сервером. Попробуйте ещё раз.'],
]);

/** The server may have a text of its own. */
export const profileErrorText = ({ code, fields }: Outcome) =>
  asText(fields.message)?.trim() || (TEXTS.get(code) ?? INTERNAL);
