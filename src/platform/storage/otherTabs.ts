/** Nobody but the app writes to its storage. */
export const hasOtherTabs = false;

export const onStoredByOtherTab = (_listener: () => void) => {};
