/** Where the bar of a minimised call lies, from the system's own bar downwards. */
export const BAR_TOP = 4;
export const BAR_HEIGHT = 40;
export const BAR_BOTTOM = BAR_TOP + BAR_HEIGHT;
