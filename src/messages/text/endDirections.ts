const TURNS = /[\u202A\u202B\u202D\u202E\u2066-\u2068]/;

const count = (text: string, pattern: RegExp) => text.match(pattern)?.length ?? 0;

/**
 * Marks that turn the writing direction end with their text, or they would turn what the app draws
 * after it. More ends than needed do nothing.
 */
export const endDirections = (text: string) =>
  TURNS.test(text)
    ? text +
      '\u2069'.repeat(count(text, /[\u2066-\u2068]/g)) +
      '\u202C'.repeat(count(text, /[\u202A\u202B\u202D\u202E]/g))
    : text;
