import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet, type View, type ViewStyle } from 'react-native';

import { cancelPress } from '../cancelPress';
import { PlainView } from '../PlainView';
import { SLOP, TouchContext, type SwipeAreaProps, type SwipedRow } from './rowTouch';
import { dragRow, releaseRow } from './swipedRow';

interface Swipe {
  pointer: number;
  from: { x: number; y: number };
  isSideways: boolean;
  /** Where the row stood when it began to move. */
  start: number | null;
}

/** The package for gestures, which phones need, takes a twentieth of the way to the first chat in a browser. */
export function SwipeArea({ enabled, onTouch, children }: SwipeAreaProps) {
  const area = useRef<View>(null);
  const touched = useRef<SwipedRow | null>(null);
  const touch = useCallback((row: SwipedRow) => {
    touched.current = row;
  }, []);

  const isEnabled = useEffectEvent(() => enabled);
  const tell = useEffectEvent((isTouched: boolean) => onTouch(isTouched));
  useEffect(() => {
    const element = area.current as unknown as HTMLElement;
    return listenForSwipes(element, touched, isEnabled, tell);
  }, []);

  return (
    <TouchContext value={touch}>
      <PlainView ref={area} style={styles.area}>
        {children}
      </PlainView>
    </TouchContext>
  );
}

const listenForSwipes = (
  area: HTMLElement,
  touched: { current: SwipedRow | null },
  isEnabled: () => boolean,
  tell: (isTouched: boolean) => void,
) => {
  let swipe: Swipe | null = null;

  const end = () => {
    if (!swipe) return;
    const { start } = swipe;
    swipe = null;
    if (touched.current && start !== null) releaseRow(touched.current);
    for (const [name, handler] of moves) removeEventListener(name, handler);
    tell(false);
  };
  const begin = ({ pointerId, button, clientX: x, clientY: y }: PointerEvent) => {
    // A second finger ends it.
    if (swipe) return end();
    if (!isEnabled() || button !== 0) return;
    // The row says that it is touched after this.
    touched.current = null;
    swipe = { pointer: pointerId, from: { x, y }, isSideways: false, start: null };
    for (const [name, handler] of moves) addEventListener(name, handler);
    tell(true);
  };
  const move = ({ pointerId, buttons, clientX: x, clientY: y }: PointerEvent) => {
    if (swipe?.pointer !== pointerId) return;
    // A mouse was let go over a menu or a dialog of the browser, which tells nobody.
    if (!buttons) return end();
    if (!swipe.isSideways) {
      if (!isEnabled()) return end();
      // A quick finger has gone much further than that by now.
      const [right, down] = [x - swipe.from.x, y - swipe.from.y];
      if (Math.max(Math.abs(right), Math.abs(down)) <= SLOP) return;
      if (Math.abs(down) >= Math.abs(right)) return end();
      swipe.isSideways = true;
      swipe.from.x += Math.sign(right) * SLOP;
      cancelPress();
    }
    const row = touched.current;
    if (!row) return;
    const start = swipe.start ?? row.offset.get();
    if (!dragRow(row, start, x - swipe.from.x) || swipe.start !== null) return;
    swipe.start = start;
    row.setMoved(true);
  };
  const leave = ({ pointerId }: PointerEvent) => {
    if (swipe?.pointer === pointerId) end();
  };
  // Also outside the list, where a mouse may be let go.
  const moves = Object.entries({ pointermove: move, pointerup: leave, pointercancel: leave }) as [
    string,
    EventListener,
  ][];

  // Chromium takes a swipe for a scroll, and for half a second a tap for what stops it: nothing would be pressed.
  const keepFromScrolling = (event: TouchEvent) => {
    if (swipe?.isSideways && event.cancelable) event.preventDefault();
  };

  area.addEventListener('pointerdown', begin);
  area.addEventListener('touchmove', keepFromScrolling);
  return () => {
    area.removeEventListener('pointerdown', begin);
    area.removeEventListener('touchmove', keepFromScrolling);
    end();
  };
};

const styles = StyleSheet.create({
  area: { flex: 1, userSelect: 'none', touchAction: 'pan-y' } as ViewStyle,
});
