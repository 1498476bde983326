import { createContext, type ReactNode } from 'react';

import { createListeners } from '@/lib/listeners';

interface OpenWindow {
  id: string;
  content: ReactNode;
  /** Set once its owner is done with it: how it goes. It stays until it has moved away. */
  closing?: WindowMotion;
}

export type WindowMotion = 'slide' | 'fade' | 'none';

/** For what lies in a window: how that goes, once it does. */
export const ClosingContext = createContext<WindowMotion | undefined>(undefined);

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
  draw(id: string, content: ReactNode, motion: WindowMotion) {
    const window = { id, content };
    if (windows.some((other) => other.id === id)) {
      return change(windows.map((other) => (other.id === id ? window : other)));
    }
    // The one whose place it takes moves away and uncovers it.
    const leaving = motion === 'none' ? windows.findIndex(({ closing }) => closing) : -1;
    const place = leaving < 0 ? windows.length : leaving;
    change([...windows.slice(0, place), window, ...windows.slice(place)]);
  },

  close(id: string, closing: WindowMotion) {
    const window = windows.find((other) => other.id === id);
    if (!window || window.closing) return;
    change(windows.map((other) => (other === window ? { ...window, closing } : other)));
  },

  /** At once: above what has been opened instead, not even its end is to be seen, nor that of others. */
  remove(id: string) {
    change(windows.filter((window) => window.id !== id && !window.closing));
  },

  /** It has moved away. */
  forget(id: string) {
    const isGone = (window: OpenWindow) => window.id === id && window.closing;
    if (windows.some(isGone)) change(windows.filter((window) => !isGone(window)));
  },
};
