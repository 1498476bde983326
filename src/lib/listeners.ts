/** Whoever wants to hear of changes to something that is kept outside the store. */
export const createListeners = () => {
  const listeners = new Set<() => void>();
  return {
    /** As `useSyncExternalStore` takes it: returns how to stop. */
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    tell: () => listeners.forEach((listener) => listener()),
  };
};
