import { use, useEffect } from 'react';

import { OnScreenMessagesContext, rowKeyOf } from '@/bubble/onScreen/registry';
import { unreadActions } from '@/chats/unread/slice';
import { selectLoadedChat } from '@/messages/selectors';
import { useIsWatched } from '@/navigation/useIsWatched';
import type { ChatKey } from '@/store/chatKey';
import { useAppDispatch, useAppStore } from '@/store/hooks';

/** What only scrolls past hasn't been read. */
const READ_AFTER_MS = 600;

/**
 * A mention that the user has seen needs no button that leads to it: at rest, that would lie over the time of
 * the newest message.
 */
export const useSeenMentions = (key: ChatKey) => {
  const onScreen = use(OnScreenMessagesContext);
  const isWatched = useIsWatched();
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();

  useEffect(() => {
    if (!onScreen || !isWatched) return;
    let timer: ReturnType<typeof setTimeout>;
    const look = () => {
      const { entities } = selectLoadedChat(key)(getState());
      for (const messageId of getState().unread.refsByChat[key] ?? []) {
        const message = entities.get(messageId);
        if (!message || !onScreen.isOnScreen(rowKeyOf(message))) continue;
        dispatch(unreadActions.dismissRef({ chatKey: key, messageId }));
      }
    };
    const lookSoon = () => {
      clearTimeout(timer);
      timer = setTimeout(look, READ_AFTER_MS);
    };
    lookSoon();
    const unsubscribe = onScreen.subscribe(lookSoon);
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [key, onScreen, isWatched, dispatch, getState]);
};
