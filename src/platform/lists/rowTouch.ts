import { createContext, use, type ReactNode } from 'react';

export interface SwipeAreaProps {
  enabled: boolean;
  /** Hears when a finger comes down, and when it has gone or scrolls. */
  onTouch: (isTouched: boolean) => void;
  children: ReactNode;
}

/** How far to the right a row stands. */
export interface RowOffset {
  get(): number;
  set(offset: number): void;
}

export interface SwipedRow {
  /** Below zero: to the left. */
  offset: RowOffset;
  /** The furthest that it moves. */
  width: number;
  setMoved: (moved: boolean) => void;
}

/** The way of the finger that decides between a swipe and a scroll. */
export const SLOP = 10;

export const SETTLE_MS = 250;

export const TouchContext = createContext<(row: SwipedRow) => void>(() => {});

/** A row calls it when a finger comes down on it, and that finger then moves it. */
export const useRowTouch = () => use(TouchContext);
