import type { ReactNode } from 'react';

import { createListeners } from '@/lib/listeners';

export interface OpenWindow {
  id: string;
  content: ReactNode;
  /** Its owner is done with it; it stays until it has moved away. */
  isClosing: boolean;
}

let windows: readonly OpenWindow[] = [];
const { subscribe, tell } = createListeners();

const change = (next: readonly OpenWindow[]) => {
  windows = next;
  tell();
};

/** The windows above the screens, the latest on top. */
export const openWindows = {
  subscribe,
  get: () => windows,

  /** Opens the window, or draws its new content. */
  draw(id: string, content: ReactNode) {
    const window = { id, content, isClosing: false };
    const isOpen = windows.some((other) => other.id === id);
    change(
      isOpen ? windows.map((other) => (other.id === id ? window : other)) : [...windows, window],
    );
  },

  close(id: string) {
    const window = windows.find((other) => other.id === id);
    if (!window || window.isClosing) return;
    change(windows.map((other) => (other === window ? { ...window, isClosing: true } : other)));
  },

  /** It has moved away. */
  forget(id: string) {
    const isGone = (window: OpenWindow) => window.id === id && window.isClosing;
    if (windows.some(isGone)) change(windows.filter((window) => !isGone(window)));
  },
};
