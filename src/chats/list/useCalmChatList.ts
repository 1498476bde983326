import { useCallback, useSyncExternalStore } from 'react';

import { selectChatList } from '@/chats/selectors/chatList';
import { useAppStore } from '@/store/hooks';

const PAUSE_MS = 300;

/** The chats, a few times a second at most when messages pour in. A single change shows at once. */
export const useCalmChatList = () => {
  const store = useAppStore();
  const read = () => selectChatList(store.getState());
  const subscribe = useCallback(
    (onChange: () => void) => {
      let shown = selectChatList(store.getState());
      let pause: ReturnType<typeof setTimeout> | undefined;
      const show = () => {
        pause = undefined;
        const rows = selectChatList(store.getState());
        if (rows === shown) return;
        shown = rows;
        pause = setTimeout(show, PAUSE_MS);
        onChange();
      };
      const unsubscribe = store.subscribe(() => {
        if (!pause) show();
      });
      return () => {
        unsubscribe();
        clearTimeout(pause);
      };
    },
    [store],
  );
  return useSyncExternalStore(subscribe, read, read);
};
