import { AsYouType, parsePhoneNumberFromString, type CountryCode } from 'libphonenumber-js/min';

/** Numbers for trying things out; no country has them. */
const PLAY_NUMBER = /^\+?(70\d{9})$/;

/** Ends with a digit, so that deleting the last character always deletes one. */
export const formatAsYouType = (text: string, region: CountryCode = 'RU') => {
  // The formatter takes nothing at all when a space or a stop stands before the plus sign.
  const number = text.replace(/^[^+\d]+/, '');
  return new AsYouType(region).input(number).replace(/(\d)\D+$/, '$1');
};

/** A plus sign and the digits, or null when the number isn't valid. */
export const toE164 = (text: string, region: CountryCode = 'RU') => {
  const play = PLAY_NUMBER.exec(text.replace(/[\s()-]/g, ''));
  if (play) return `+${play[1]}`;
  const number = parsePhoneNumberFromString(text, region);
  return number?.isValid() ? number.number : null;
};

/** What the formatter keeps of a text; the rest is its own. */
const KEPT = /[+\d]/g;

/** Where the caret belongs in the formatted text: after the same digit as in the typed one. */
export const formattedCaret = (typed: string, caret: number, formatted: string) => {
  const before = typed.slice(0, caret).match(KEPT)?.length ?? 0;
  if (before === 0) return 0;
  const last = [...formatted.matchAll(KEPT)][before - 1];
  return last ? last.index + 1 : formatted.length;
};
