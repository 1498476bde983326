import { createContext, use, useCallback, useSyncExternalStore } from 'react';

import { createListeners } from '@/lib/listeners';
import type { Message } from '@/messages/types';

/** Stays when the server gives a sent message its id. */
export const rowKeyOf = ({ id, clientId }: Message) => clientId ?? String(id);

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

const nothingChanges = () => () => {};

/** Whether the row can be seen. Outside a conversation or a channel's feed it never can. */
export const useRowOnScreen = (rowKey?: string): boolean => {
  const registry = use(OnScreenMessagesContext);
  const isOnScreen = useCallback(() => registry?.isOnScreen(rowKey) ?? false, [registry, rowKey]);
  return useSyncExternalStore(registry?.subscribe ?? nothingChanges, isOnScreen, isOnScreen);
};
