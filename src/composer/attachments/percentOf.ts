/** How much of an upload is done, as it is shown. */
export const percentOf = (progress = 0) => Math.round(progress * 100);
