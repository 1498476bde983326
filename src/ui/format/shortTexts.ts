/** Line breaks would hide all that follows them, and the rest of a long text costs the phone time for nothing. */
export const inOneLine = (text: string) => text.trim().slice(0, 200).replace(/\s+/g, ' ');

// A letter or an emoji with all that belongs to it: skin tone, joined emoji, flags, accents.
const FIRST_CHARACTER =
  /^(?:[\u{1F1E6}-\u{1F1FF}]{2}|.)(?:[\u0300-\u036F\uFE0F\u20E3\u{1F3FB}-\u{1F3FF}\u{E0020}-\u{E007F}]|\u200D.)*/su;

/** The first letters of the first two words, "?" for no name. */
export function initialsOf(name: string | null | undefined) {
  const words = (name ?? '').trim().split(/\s+/).slice(0, 2);
  const initials = words.map((word) => FIRST_CHARACTER.exec(word)?.[0] ?? '').join('');
  return initials.toUpperCase() || '?';
}

/** The text of an unread badge, or null when there is none to show. */
export function unreadBadgeText(count: number) {
  const whole = Math.floor(count);
  if (!Number.isFinite(whole) || whole <= 0) return null;
  return whole > 99 ? '99+' : String(whole);
}
