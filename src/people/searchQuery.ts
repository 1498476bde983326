/** How a search field's text is read: "@" begins a handle. */
export const isHandleQuery = (text: string) => text.trim().startsWith('@');

/** Whoever types the "@" twice means it once. */
const withoutAt = (text: string) => text.trim().replace(/^@+/, '');

/** Empty unless the text is a handle. */
export const handlePrefix = (text: string) => (isHandleQuery(text) ? withoutAt(text) : '');

/** Bots are found by their handle only, with or without the "@". */
export const botSearchPrefix = withoutAt;
