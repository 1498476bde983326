import { createContext } from 'react';

import { createListeners } from '@/lib/listeners';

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
  const { subscribe, tell } = createListeners();
  let viewable: ReadonlySet<string> = new Set();
  let shown = false;

  return {
    setViewable(rowKeys) {
      viewable = new Set(rowKeys);
      tell();
    },
    setShown(isShown) {
      if (isShown === shown) return;
      shown = isShown;
      tell();
    },
    isOnScreen: (rowKey) => shown && rowKey !== undefined && viewable.has(rowKey),
    isShown: () => shown,
    subscribe,
  };
}
