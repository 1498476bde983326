/*
 * Keeps in closure state which rows are in view and whether their screen is shown, and wakes the
 * subscribers when either is set. A row counts as on screen only while both agree, so hiding the
 * screen takes all rows off without forgetting them.
 */
import { createContext } from 'react';

/** Knows which rows can be seen while their screen is shown. */
export interface OnScreenMessages {
  setViewable: (rowKeys: readonly string[]) => void;
  setShown: (isShown: boolean) => void;
  isOnScreen: (rowKey?: string) => boolean;
  isShown: () => boolean;
  subscribe: (listener: () => void) => () => void;
}

export const OnScreenMessagesContext = createContext<OnScreenMessages | null>(null);

export function createOnScreenMessages(): OnScreenMessages {
  const listeners = new Set<() => void>();
  let viewable: ReadonlySet<string> = new Set();
  let shown = false;
  const notify = () => listeners.forEach((listener) => listener());

  return {
    setViewable(rowKeys) {
      viewable = new Set(rowKeys);
      notify();
    },
    setShown(isShown) {
      // A repeated value wakes no listener, whereas setViewable notifies on each call, even with
      // the same rows.
      if (isShown === shown) return;
      shown = isShown;
      notify();
    },
    isOnScreen: (rowKey) => shown && rowKey !== undefined && viewable.has(rowKey),
    isShown: () => shown,
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}
