/** The tabs of a browser share one storage. */
export const hasOtherTabs = true;

export const onStoredByOtherTab = (listener: () => void) =>
  globalThis.addEventListener?.('storage', listener);
