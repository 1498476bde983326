/** What a browser's scroll view has to be taught for a list that is turned upside down. */
import type { Growth } from './growth';

export interface Scroller extends HTMLElement {
  getInnerViewNode(): HTMLElement;
}

interface Place {
  child: HTMLElement;
  top: number;
  scrollTop: number;
  /** Of the window on the list. */
  height: number;
}

/** Keeps the first child that can be seen where it is while others before it come, go or change their height. */
export class HeldPlace {
  private scroller!: Scroller;
  private held: Place | null = null;
  /** Where the reader was when a taller window reached the end of the list: a lower one leads back there. */
  private missed: Place | null = null;
  /** A jump has led to the newest end, which the reader hasn't left since. */
  private isAtNewest = false;
  /** Children before this one are never held; null holds nothing. */
  private firstHeld: number | null = null;

  /** Returns how to end it. */
  watch(scroller: Scroller) {
    this.scroller = scroller;
    const follow = () => this.follow();
    // A row may change its height by itself.
    const observer = new ResizeObserver(follow);
    observer.observe(scroller.getInnerViewNode());
    observer.observe(scroller);
    scroller.addEventListener('scroll', follow, { passive: true });
    // All jumps take this way. Of one that has nothing to scroll no event tells.
    scroller.scroll = (where: unknown) => {
      this.missed = null;
      this.isAtNewest = (where as ScrollToOptions).top === 0;
      Reflect.apply(HTMLElement.prototype.scroll, scroller, [where]);
    };
    return () => {
      observer.disconnect();
      scroller.removeEventListener('scroll', follow);
    };
  }

  /**
   * The reader may have scrolled. To be called right before the page changes, too: while it does, the browser moves
   * a list that is too short for a moment.
   */
  follow() {
    const { held } = this;
    if (held && this.scroller.clientHeight) {
      const scrollTop = this.scrollTopBefore(held);
      if (scrollTop !== held.scrollTop) this.missed = null;
      if (scrollTop > held.scrollTop) this.isAtNewest = false;
      held.scrollTop = scrollTop;
    }
    this.restore(this.firstHeld);
  }

  /** After something has changed. */
  restore(firstHeld: number | null) {
    const { held, missed, scroller } = this;
    this.firstHeld = firstHeld;
    if (!scroller.clientHeight) {
      // Another screen covers this one, and nothing has a place. Who was at the newest end will see what comes.
      if (held && held.scrollTop <= 0) this.held = null;
      return;
    }
    if (held?.child.isConnected && firstHeld !== null) {
      const isResized = held.height !== scroller.clientHeight;
      const place = isResized && missed?.child.isConnected ? missed : held;
      const wanted = place.scrollTop + place.child.offsetTop - place.top;
      if (wanted !== scroller.scrollTop) scroller.scrollTop = wanted;
      const isMissed = wanted - scroller.scrollTop >= 1 && !this.isAtNewest;
      if (isResized) this.missed = isMissed ? place : null;
    }
    this.remember();
  }

  /** The browser has already moved a list that is too short for its place, or was until its rows fitted a new window. */
  private scrollTopBefore(held: Place) {
    const { scrollTop, scrollHeight, clientHeight } = this.scroller;
    const end = scrollHeight - clientHeight;
    const isMoved =
      held.height === clientHeight
        ? held.scrollTop > end && scrollTop > end - 1
        : held.scrollTop > end - clientHeight;
    return isMoved ? held.scrollTop : scrollTop;
  }

  private remember() {
    const child = this.firstHeld === null ? undefined : this.firstVisible(this.firstHeld);
    const { scrollTop, clientHeight: height } = this.scroller;
    this.held = child ? { child, top: child.offsetTop, scrollTop, height } : null;
  }

  private firstVisible(from: number) {
    const { children } = this.scroller.getInnerViewNode();
    const { scrollTop } = this.scroller;
    for (let i = from; i < children.length; i++) {
      const child = children[i] as HTMLElement;
      // An empty one stands for rows not drawn, and changes its height when they are.
      const isRow = child.hasChildNodes();
      if (isRow && child.offsetTop + child.offsetHeight > scrollTop) return child;
    }
    return children[children.length - 1] as HTMLElement | undefined;
  }
}

/** For screen readers and the Tab key, which would take the rows of a turned list from the bottom up. */
export const readFromTheTop = (scroller: Scroller) => {
  const rows = scroller.getInnerViewNode().children;
  for (let i = 0; i < rows.length; i++) {
    (rows[i] as HTMLElement).style.setProperty('reading-order', String(-i));
  }
};

const GROWTH_TAKES_MS = 500;

/**
 * Moves what grows by `way` down the page in the measure in which it has grown. The browser's own animation
 * wouldn't keep step with it, and ends where the list does when it begins. Returns how to end it.
 */
export const followGrowth = (scroller: HTMLElement, { view, growth, way }: Growth) => {
  const place = () => (view as unknown as HTMLElement).getBoundingClientRect();
  const middleOf = ({ top, height }: DOMRect) => top + height / 2;
  const before = place();
  let end = performance.now() + GROWTH_TAKES_MS;
  const step = () => {
    if (performance.now() > end) return;
    const now = place();
    const share = Math.min(1, Math.max(0, (now.height - before.height) / growth));
    scroller.scrollTop += middleOf(before) + way * share - middleOf(now);
    // Sizes are rounded.
    if (share < 0.995) requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
  return () => {
    end = 0;
  };
};

const PAUSE_MS = 200;

/** Tells when a finger or the wheel begins to move the list. The wheel would move a turned one the wrong way. */
export const listenForDrags = (scroller: HTMLElement, onBegin: () => void) => {
  let isTouched = false;
  let turnedAt = -Infinity;
  const handlers = {
    touchstart: () => {
      isTouched = true;
    },
    touchmove: () => {
      if (isTouched) onBegin();
      isTouched = false;
    },
    wheel: (event: WheelEvent) => {
      if (event.ctrlKey) return;
      if (event.timeStamp - turnedAt > PAUSE_MS) onBegin();
      turnedAt = event.timeStamp;
      scroller.scrollTop -= event.deltaY;
      event.preventDefault();
    },
  };
  const entries = Object.entries(handlers) as [string, EventListener][];
  for (const [name, handler] of entries) {
    scroller.addEventListener(name, handler, { passive: name !== 'wheel' });
  }
  return () => {
    for (const [name, handler] of entries) scroller.removeEventListener(name, handler);
  };
};
