/**
 * The browser's back button changes the address before anybody can object. The router hears of it in the order of
 * the listeners, so this module has to be loaded before it.
 */
let hold: ((event: PopStateEvent) => void) | undefined;
window.addEventListener('popstate', (event) => hold?.(event));

/** While the page stands at `path`, takes such a change back and asks. Returns how to end that. */
export const holdBrowserBack = (path: string, ask: (goOn: () => void) => void) => {
  let isReturning = false;
  let isFree = false;
  const goOn = () => {
    isFree = true;
    window.history.back();
  };
  const onPopState = (event: PopStateEvent) => {
    const isLeaving = window.location.pathname !== path;
    if (isFree || (!isLeaving && !isReturning)) return;
    event.stopImmediatePropagation();
    isReturning = isLeaving;
    if (!isLeaving) return;
    window.history.forward();
    ask(goOn);
  };
  hold = onPopState;
  return () => {
    if (hold === onPopState) hold = undefined;
  };
};
