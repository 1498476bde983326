/** Keys have no letters that look like digits; people may type them in small letters, in two groups. */
const KEY = /^[2-9A-HJKMNP-Z]{8}$/i;

/** The account invitation key that a short link carries; null when it leads elsewhere. */
export const inviteKeyFromCode = (code: unknown) => {
  if (typeof code !== 'string') return null;
  const key = code.length === 9 ? code.replace('-', '') : code;
  return KEY.test(key) ? key.toUpperCase() : null;
};
