import { canHoldCollapsed, restIntent, snapTarget, type RestIntent } from './geometry';

/** After the first try, one with each frame that is drawn. */
const PLACEMENT_RETRIES = 30;
const ARRIVAL_MS = 450;
const ARRIVAL_TOLERANCE = 1;
const CORRECTIONS = 3;
/** Let go no faster than this, the header stands still. */
const STILL_SPEED = 0.05;
const FLING_POLL_MS = 200;
const FLING_POLLS = 12;
/** A drag whose end was never told is over by then. */
const DRAG_LASTS_MS = 10_000;

type ScrollTo = (offset: number, animated: boolean) => void;

export interface HeaderBox {
  height: number;
  /** How far the header is scrolled up when it is collapsed. */
  range: number;
}

/**
 * Decides where a header rests that can be pulled down. It is told what happens to the scroller and moves it;
 * it knows no views.
 */
export const createPullDown = (scrollTo: ScrollTo) => {
  let box: HeaderBox | null = null;
  let offset = 0;
  let intent: RestIntent = 'collapsed';
  /** It stands where it belongs, or where the user has put it. */
  let isPlaced = false;
  let dragStart: number | null = null;
  let contentHeight = 0;
  let frame: number | undefined;
  let arrival: ReturnType<typeof setTimeout> | undefined;
  let fling: ReturnType<typeof setTimeout> | undefined;

  const isDragged = () => dragStart !== null && Date.now() - dragStart < DRAG_LASTS_MS;

  const stopPlacing = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
  };
  const stopArrival = () => {
    clearTimeout(arrival);
    arrival = undefined;
  };
  const stopFling = () => {
    clearTimeout(fling);
    fling = undefined;
  };
  const stopTimers = () => {
    stopPlacing();
    stopArrival();
    stopFling();
  };

  /** There is room for it from the start, but the scroller may not know yet. */
  const place = (retries = PLACEMENT_RETRIES) => {
    stopPlacing();
    if (!box || isPlaced) return;
    scrollTo(box.range, false);
    intent = 'collapsed';
    isPlaced = canHoldCollapsed(contentHeight, box.height, box.range);
    if (!isPlaced && retries > 0) frame = requestAnimationFrame(() => place(retries - 1));
  };

  const placeAgain = () => {
    isPlaced = false;
    place();
  };

  /** A scroll may be cut short by whatever else moves the list. */
  const watchArrival = (target: number, corrections = 0) => {
    stopArrival();
    arrival = setTimeout(() => {
      arrival = undefined;
      if (Math.abs(offset - target) <= ARRIVAL_TOLERANCE) return;
      // Whoever has gone on to the content meanwhile stays there.
      if (box && offset > box.range + ARRIVAL_TOLERANCE) {
        intent = 'body';
        return;
      }
      if (corrections === CORRECTIONS && target > 0) return placeAgain();
      scrollTo(target, false);
      if (corrections < CORRECTIONS) watchArrival(target, corrections + 1);
    }, ARRIVAL_MS);
  };

  const snap = (target: number) => {
    scrollTo(target, true);
    watchArrival(target);
  };

  const settle = (y: number) => {
    dragStart = null;
    stopArrival();
    if (!box) return;
    const target = snapTarget(y, box.range);
    intent = restIntent(y, box.range);
    if (target !== null) snap(target);
  };

  const runOut = (last: number, polls = 0) => {
    fling = setTimeout(() => {
      fling = undefined;
      if (offset === last || polls === FLING_POLLS) settle(offset);
      else runOut(offset, polls + 1);
    }, FLING_POLL_MS);
  };

  const stop = () => {
    stopTimers();
    box = null;
  };

  /** Whoever has scrolled on below a header without photos keeps what they look at. */
  const show = (next: HeaderBox) => {
    const scrolled = offset;
    box = next;
    dragStart = null;
    contentHeight = 0;
    isPlaced = scrolled > ARRIVAL_TOLERANCE;
    if (!isPlaced) return place();
    intent = 'body';
    scrollTo(next.range + scrolled, false);
  };

  const hide = ({ range }: HeaderBox) => {
    stop();
    scrollTo(Math.max(0, offset - range), false);
  };

  /** While a window turns, the content may be too short for a moment, and the header comes down. */
  const stayBelow = () => {
    arrival = setTimeout(() => {
      arrival = undefined;
      if (box && offset < box.range) placeAgain();
    }, ARRIVAL_MS);
  };

  const resize = (next: HeaderBox, before: HeaderBox) => {
    box = next;
    if (before.range === next.range || isDragged()) return;
    dragStart = null;
    stopArrival();
    stopFling();
    if (intent === 'open') scrollTo(0, false);
    else if (intent === 'collapsed') placeAgain();
    else stayBelow();
  };

  return {
    /** The header has come, or has another size. Null: it has no photos. */
    follow(next: HeaderBox | null) {
      if (box && next) resize(next, box);
      else if (next) show(next);
      else if (box) hide(box);
    },

    scroll(to: number) {
      offset = to;
    },

    changeContent(height: number) {
      contentHeight = height;
      // Whoever has gone on to the content without a drag, say by the keyboard, stays there.
      if (!box || offset > box.range + ARRIVAL_TOLERANCE) return;
      if (isDragged() || arrival) return place();
      // Another screen may have covered it on its way, where a browser moves nothing.
      if (intent === 'open' && offset > 0) scrollTo(0, false);
      if (intent === 'collapsed') isPlaced = false;
      place();
    },

    begin() {
      isPlaced = true;
      dragStart = Date.now();
      stopTimers();
    },

    end(y: number, speed?: number) {
      stopFling();
      if (speed !== undefined && Math.abs(speed) <= STILL_SPEED) settle(y);
      else runOut(y);
    },

    /** It has come to rest by itself. */
    rest(y: number) {
      if (arrival) return;
      stopFling();
      settle(y);
    },

    open() {
      isPlaced = true;
      dragStart = null;
      intent = 'open';
      stopTimers();
      snap(0);
    },

    stop,
  };
};
