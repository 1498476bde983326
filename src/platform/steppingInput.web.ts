import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { View } from 'react-native';

const KEYS = new Map([
  ['ArrowUp', -1],
  ['ArrowDown', 1],
  ['PageUp', -5],
  ['PageDown', 5],
  ['Home', -Infinity],
  ['End', Infinity],
]);

/** Turns a view that holds a row of values by the mouse wheel and by the keys, instead of the page. */
export const useSteppingInput = (
  view: RefObject<View | null>,
  stepLength: number,
  onStep: (steps: number) => void,
) => {
  const step = useEffectEvent(onStep);
  useEffect(() => {
    const node = view.current as unknown as HTMLElement;
    let way = 0;
    const onWheel = (event: WheelEvent) => {
      event.preventDefault();
      const pixels = event.deltaMode ? event.deltaY * stepLength : event.deltaY;
      // One notch of a mouse would scroll a page by several steps.
      way += Math.min(Math.max(pixels, -stepLength), stepLength);
      const steps = Math.trunc(way / stepLength);
      way -= steps * stepLength;
      if (steps) step(steps);
    };
    const onKeyDown = (event: KeyboardEvent) => {
      const steps = KEYS.get(event.key);
      if (!steps) return;
      event.preventDefault();
      step(steps);
    };
    // React's own listener can't keep the page from scrolling.
    node.addEventListener('wheel', onWheel, { passive: false });
    node.addEventListener('keydown', onKeyDown);
    return () => {
      node.removeEventListener('wheel', onWheel);
      node.removeEventListener('keydown', onKeyDown);
    };
  }, [view, stepLength]);
};
