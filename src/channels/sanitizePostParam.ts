/** The id of a post in a link; a repeated parameter is no text. */
export const sanitizePostParam = (value: unknown) =>
  typeof value === 'string' && /^[1-9]\d{0,15}$/.test(value) ? value : undefined;
