import { useEffect, useRef } from 'react';
import type { ScrollView as PhoneScrollView } from 'react-native';

import { bothRefs } from './bothRefs';
import type { Drags, DragScrollViewProps } from './DragScrollView';
import { ScrollView } from './ScrollView';

/** So long after its last turn the wheel is let go. */
const WHEEL_PAUSE_MS = 180;

/** The browser tells only of fingers, of the wheel and of a scroll's end. */
const listenForDrags = (scroller: HTMLElement, drags: Drags) => {
  let isTouched = false;
  let isDragged = false;
  /** What rests without the user's doing has been moved by us, or by a window that was turned. */
  let isUsers = false;
  let wheel: ReturnType<typeof setTimeout> | undefined;

  const begin = () => {
    if (!isDragged) drags.begin();
    isDragged = true;
  };
  const end = () => {
    if (isDragged) drags.end(scroller.scrollTop);
    isDragged = false;
  };
  const handlers = {
    touchstart: () => {
      isTouched = true;
    },
    scroll: () => {
      if (isTouched) begin();
    },
    touchend: ({ touches }: TouchEvent) => {
      isTouched = touches.length > 0;
      if (!isTouched) end();
      isUsers = true;
    },
    touchcancel: () => {
      isTouched = false;
      end();
    },
    wheel: ({ ctrlKey, deltaX, deltaY }: WheelEvent) => {
      // With the key it zooms.
      if (ctrlKey || Math.abs(deltaX) > Math.abs(deltaY)) return;
      begin();
      clearTimeout(wheel);
      wheel = setTimeout(end, WHEEL_PAUSE_MS);
    },
    keydown: () => {
      isUsers = true;
    },
    // The scroll bar.
    mousedown: () => {
      isUsers = true;
    },
    scrollend: () => {
      // What another screen covers has no place of its own.
      const isShown = scroller.clientHeight > 0;
      if (isShown && isUsers && !isTouched && !isDragged) drags.rest(scroller.scrollTop);
      isUsers = false;
    },
  };
  const entries = Object.entries(handlers) as [string, EventListener][];
  for (const [name, handler] of entries) {
    scroller.addEventListener(name, handler, { passive: true });
  }
  return () => {
    clearTimeout(wheel);
    for (const [name, handler] of entries) scroller.removeEventListener(name, handler);
  };
};

export function DragScrollView({ drags, ref, viewRef, ...props }: DragScrollViewProps) {
  const scroller = useRef<PhoneScrollView>(null);
  useEffect(() => listenForDrags(scroller.current as unknown as HTMLElement, drags), [drags]);
  return <ScrollView {...props} ref={bothRefs<unknown>(scroller, ref, viewRef)} />;
}
