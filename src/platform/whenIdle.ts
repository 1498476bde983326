/** When nobody waits for anything else. */
export const whenIdle = (run: () => void) => {
  (globalThis.requestIdleCallback ?? setTimeout)(run);
};
