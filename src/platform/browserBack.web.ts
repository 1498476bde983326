import { backHandler, onBackWanted } from './hardwareBack.web';

/**
 * The browser's back button changes the address before anybody can object. The router hears of it in the order of
 * the listeners, so this module has to be loaded before it.
 */
let hold: ((event: PopStateEvent) => void) | undefined;

interface Entry {
  /** How many pages of the app lie beneath this one. The history keeps that over a reload. */
  place: number;
  /** It only repeats the first page: from there a press would leave the app before anybody hears of it. */
  isSpare: boolean;
  /** What the router has written on the spare page, while that stood for the first one, which still has to get it. */
  writtenOnSpare?: Parameters<History['replaceState']>;
}
const entryOf = (state: unknown): Entry => ({ place: 0, isSpare: false, ...(state as object) });
let { place, isSpare, writtenOnSpare } = entryOf(window.history.state);

/** As the router counts, which knows nothing of the spare page. */
const placeKnown = () => (isSpare ? 0 : place);
/** The router knows none of the pages beneath the one that was reloaded. */
let lowest = placeKnown();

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
  const wasSpare = isSpare;
  ({ place, isSpare } = entryOf(event.state));
  const isPress = place < before && !isOwn;
  isOwn = false;
  if (place === 0 && writtenOnSpare) {
    replace(...writtenOnSpare);
    writtenOnSpare = undefined;
  }
  if (returningTo !== undefined) {
    event.stopImmediatePropagation();
    if (place !== returningTo) return;
    returningTo = undefined;
    backHandler(isSpare)?.();
  } else if (isPress && backHandler(wasSpare)) {
    // As on the phone, a menu, a dialog or a window closes before the screen below it does.
    event.stopImmediatePropagation();
    returningTo = before;
    goReturn();
  } else if (isPress && wasSpare) {
    // What it was there for has been closed.
    event.stopImmediatePropagation();
    go(-1);
  } else {
    lowest = Math.min(lowest, placeKnown());
    hold?.(event);
    addSpareSoon();
  }
});

const push = window.history.pushState.bind(window.history);
const replace = window.history.replaceState.bind(window.history);
window.history.pushState = (state: object | null, ...page) => {
  returningTo = undefined;
  const write = isSpare ? replace : push;
  if (!isSpare) place += 1;
  isSpare = false;
  write({ ...state, place, isSpare, writtenOnSpare }, ...page);
};
window.history.replaceState = (state: object | null, ...page) => {
  if (isSpare) writtenOnSpare = [{ ...state, place: 0, isSpare: false }, ...page];
  replace({ ...state, place, isSpare, writtenOnSpare }, ...page);
};

let adding: ReturnType<typeof setTimeout> | undefined;
/** Once the router, which may be on its way there, has written the address. */
const addSpareSoon = () => {
  clearTimeout(adding);
  adding = setTimeout(() => {
    if (place > 0 || returningTo !== undefined || !backHandler(true)) return;
    [place, isSpare] = [1, true];
    push({ ...(window.history.state as object | null), place, isSpare }, '');
  });
};
onBackWanted(addSpareSoon);

// After a press of the browser's own buttons the router counts wrongly, and would go back out of the app.
const go = window.history.go.bind(window.history);
window.history.go = (steps = 0) => {
  const possible = Math.max(steps, lowest - placeKnown());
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
