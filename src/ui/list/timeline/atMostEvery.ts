/** Calls `run` at once and then at most once in `ms`; the last call always comes, if late. */
export const atMostEvery = (ms: number, run: () => void) => {
  let last = -Infinity;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const runNow = () => {
    clearTimeout(timer);
    timer = undefined;
    last = Date.now();
    run();
  };
  const call = () => {
    const wait = last + ms - Date.now();
    if (wait <= 0) runNow();
    else timer ??= setTimeout(runNow, wait);
  };
  return { call, cancel: () => clearTimeout(timer) };
};
