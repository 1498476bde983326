/**
 * Takes a version 4 UUID from the browser, which offers it only in secure contexts.
 */
export const randomUuid = () => crypto.randomUUID();
