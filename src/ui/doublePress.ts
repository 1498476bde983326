/** Some press everything twice: within this time, the second press isn't meant for what lies there by then. */
export const DOUBLE_PRESS_MS = 300;
