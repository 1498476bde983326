import { useState, useSyncExternalStore } from 'react';

import { selectChatList } from '@/chats/selectors/chatList';
import { useAppStore } from '@/store/hooks';
import type { AppStore } from '@/store/types';

const PAUSE_MS = 300;
/** Browsers look for the row that was pressed only after the finger has gone. */
const PRESS_MS = 100;

const calmChatList = (store: AppStore) => {
  const read = () => selectChatList(store.getState());
  let rows = read();
  let isHeld = false;
  let pause: ReturnType<typeof setTimeout> | undefined;
  let onChange = () => {};

  const show = () => {
    pause = undefined;
    if (isHeld || read() === rows) return;
    rows = read();
    pause = setTimeout(show, PAUSE_MS);
    onChange();
  };

  return {
    read: () => rows,
    subscribe(listener: () => void) {
      onChange = listener;
      const unsubscribe = store.subscribe(() => {
        if (!pause) show();
      });
      show();
      return () => {
        unsubscribe();
        clearTimeout(pause);
      };
    },
    hold(isTouched: boolean) {
      isHeld = isTouched;
      clearTimeout(pause);
      pause = isTouched ? undefined : setTimeout(show, PRESS_MS);
    },
  };
};

/**
 * The chats, a few times a second at most when messages pour in; a single change shows at once. They keep
 * still while `hold` is told that a finger is on them, so that it presses and drags the row it came down on.
 */
export const useCalmChatList = () => {
  const store = useAppStore();
  const [{ read, subscribe, hold }] = useState(() => calmChatList(store));
  return { rows: useSyncExternalStore(subscribe, read, read), hold };
};
