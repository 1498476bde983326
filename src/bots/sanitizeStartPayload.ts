/** The only start parameter that a link may carry into a bot's chat. */
export const sanitizeStartPayload = (value: unknown) =>
  typeof value === 'string' && /^[A-Za-z0-9_-]{1,64}$/.test(value) ? value : undefined;
