/**
 * Marks a failure in the background that nobody needs to hear of. It records nothing: what must reach
 * the client log is also passed to one of its capture functions.
 */
export const warnBg = (tag: string, error: unknown): void => {};
