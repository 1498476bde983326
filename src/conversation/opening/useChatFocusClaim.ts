import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useId } from 'react';

import { chatsActions } from '@/chats/slice';
import type { ChatKey } from '@/store/chatKey';
import { useAppDispatch } from '@/store/hooks';

/**
 * Makes this chat the open one: it gets no banners and no notifications. A screen that covers it
 * leaves it so, unless that shows a chat itself.
 */
export const useChatFocusClaim = (key: ChatKey) => {
  const dispatch = useAppDispatch();
  const token = useId();

  useEffect(() => {
    dispatch(chatsActions.setFocused({ key, token }));
    return () => void dispatch(chatsActions.clearFocused(token));
  }, [dispatch, key, token]);

  useFocusEffect(
    useCallback(
      () => void dispatch(chatsActions.setFocused({ key, token })),
      [dispatch, key, token],
    ),
  );
};
