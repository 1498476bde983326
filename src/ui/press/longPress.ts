/** Of messages, media, the send button and channel posts alike. */
export const LONG_PRESS_DELAY_MS = 300;
