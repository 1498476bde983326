import { backHandler } from './hardwareBack.web';

/**
 * The browser's back button changes the address before anybody can object. The router hears of it in the order of
 * the listeners, so this module has to be loaded before it.
 */
let hold: ((event: PopStateEvent) => void) | undefined;

/** How many pages of the app lie beneath this one. Its entry in the history keeps that over a reload. */
const placeOf = (state: unknown) => (state as { place?: number } | null)?.place ?? 0;
let place = placeOf(window.history.state);
/** The router knows none of the pages beneath the one that was reloaded. */
let lowest = place;

/** Whether the next change was asked for by the app itself. */
let isOwn = false;

/** The place to which a press of the back button is being taken back. */
let returningTo: number | undefined;
const RETURN_MS = 100;
let returning: ReturnType<typeof setTimeout> | undefined;

/** Until it is there: a second press may have come between. */
const goReturn = () => {
  clearTimeout(returning);
  if (returningTo === undefined) return;
  go(returningTo - place);
  returning = setTimeout(goReturn, RETURN_MS);
};

window.addEventListener('popstate', (event) => {
  const before = place;
  place = placeOf(event.state);
  const isPress = place < before && !isOwn;
  isOwn = false;
  if (returningTo !== undefined) {
    event.stopImmediatePropagation();
    if (place !== returningTo) return;
    returningTo = undefined;
    backHandler()?.();
  } else if (isPress && backHandler()) {
    // As on the phone, a menu, a dialog or a window closes before the screen below it does.
    event.stopImmediatePropagation();
    returningTo = before;
    goReturn();
  } else {
    lowest = Math.min(lowest, place);
    hold?.(event);
  }
});

const push = window.history.pushState.bind(window.history);
window.history.pushState = (state: object | null, ...page) => {
  returningTo = undefined;
  place += 1;
  push({ ...state, place }, ...page);
};

const replace = window.history.replaceState.bind(window.history);
window.history.replaceState = (state: object | null, ...page) =>
  replace({ ...state, place }, ...page);

// After a press of the browser's own buttons the router counts wrongly, and would go back out of the app.
const go = window.history.go.bind(window.history);
window.history.go = (steps = 0) => {
  const possible = Math.max(steps, lowest - place);
  isOwn = possible !== 0;
  if (possible) return go(possible);
  // The router waits for this event before it writes the address, at worst into the user's next way back.
  const { state } = window.history;
  if (steps) window.dispatchEvent(new PopStateEvent('popstate', { state }));
};

/** While the page stands at `path`, takes such a change back and asks. Returns how to end that. */
export const holdBrowserBack = (path: string, ask: (goOn: () => void) => void) => {
  let isReturning = false;
  let isFree = false;
  const goOn = () => {
    isFree = true;
    isOwn = true;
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
