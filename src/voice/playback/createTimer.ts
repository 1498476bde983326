/** Runs one thing later. A new wish takes the place of the one that is pending. */
export const createTimer = () => {
  let pending: ReturnType<typeof setTimeout> | null = null;

  const clear = () => {
    if (pending !== null) clearTimeout(pending);
    pending = null;
  };

  return {
    clear,
    isPending: () => pending !== null,
    set(ms: number, run: () => void) {
      clear();
      pending = setTimeout(() => {
        pending = null;
        run();
      }, ms);
    },
  };
};
