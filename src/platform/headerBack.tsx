/** The phone's own header brings its way back, in the phone's language. */
export const headerBack = undefined;
