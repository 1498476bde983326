import { useEffect, useEffectEvent, useLayoutEffect, useRef, type CSSProperties } from 'react';

import type { PageScrollerProps } from './PageScroller';

/** The browser itself moves the pages, however busy the script is. Arrow keys and the wheel turn them, too. */
export function PageScroller(props: PageScrollerProps) {
  const { count, page, pageWidth, drawn, renderPage, isLocked, onPass, onSettle } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const pageNow = () => Math.round(scroller.current!.scrollLeft / pageWidth);

  const stay = useEffectEvent(() => {
    scroller.current!.scrollLeft = page * pageWidth;
  });
  useLayoutEffect(() => stay(), [pageWidth]);

  const turn = useEffectEvent((step: number) => {
    const onTop = document.elementFromPoint(innerWidth / 2, innerHeight / 2);
    // A call, say, covers it.
    if (!scroller.current!.contains(onTop)) return;
    const to = Math.max(0, Math.min(pageNow() + step, count - 1));
    if (!isLocked) scroller.current!.scrollTo({ left: to * pageWidth, behavior: 'smooth' });
  });
  useEffect(() => listenForTurns((step) => turn(step)), []);

  return (
    <div
      ref={scroller}
      onScroll={() => onPass(pageNow())}
      // eslint-disable-next-line react/no-unknown-property -- The rule is older than the event.
      onScrollEnd={() => onSettle(pageNow())}
      style={{ ...SCROLLER, ...(isLocked && LOCKED) }}
    >
      <div style={{ width: count * pageWidth, height: '100%' }}>
        {placesAround(drawn, count).map((one) => (
          <div key={one} style={{ ...PAGE, left: one * pageWidth, width: pageWidth }}>
            {drawn.includes(one) && renderPage(one)}
          </div>
        ))}
      </div>
    </div>
  );
}

/** A finger may be some pages ahead of a slow device, and the browser turns back from where there is no place. */
const AHEAD = 5;

const placesAround = (drawn: readonly number[], count: number) => {
  const first = Math.max(0, drawn[0] - AHEAD);
  const end = Math.min(count, drawn[drawn.length - 1] + AHEAD + 1);
  return Array.from({ length: end - first }, (_, i) => first + i);
};

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };
/** The wheel's events come in series, also when it is turned by a single notch. */
const SERIES_MS = 150;

const listenForTurns = (turn: (step: number) => void) => {
  let lastWheel = -Infinity;
  const onWheel = ({ deltaX, deltaY, ctrlKey, timeStamp }: WheelEvent) => {
    // Sideways it scrolls by itself, and with the key it zooms.
    if (ctrlKey || Math.abs(deltaX) >= Math.abs(deltaY)) return;
    if (timeStamp - lastWheel > SERIES_MS) turn(Math.sign(deltaY));
    lastWheel = timeStamp;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // In a video they seek.
    const step = event.target instanceof HTMLVideoElement ? undefined : STEPS[event.key];
    if (!step) return;
    // The browser would scroll by itself, even what is locked.
    event.preventDefault();
    turn(step);
  };
  addEventListener('wheel', onWheel, { passive: true });
  addEventListener('keydown', onKeyDown);
  return () => {
    removeEventListener('wheel', onWheel);
    removeEventListener('keydown', onKeyDown);
  };
};

const SCROLLER: CSSProperties = {
  position: 'absolute',
  inset: 0,
  overflowX: 'auto',
  overflowY: 'hidden',
  // What isn't a scroll is left to the gestures around it.
  touchAction: 'pan-x',
  scrollSnapType: 'x mandatory',
  scrollbarWidth: 'none',
  overscrollBehavior: 'none',
};

const LOCKED: CSSProperties = { overflowX: 'hidden', touchAction: 'none' };

/** A swift swipe turns one page, as on the phone: it would run past those that are drawn. */
const PAGE: CSSProperties = {
  position: 'absolute',
  top: 0,
  bottom: 0,
  display: 'flex',
  scrollSnapAlign: 'start',
  scrollSnapStop: 'always',
};
