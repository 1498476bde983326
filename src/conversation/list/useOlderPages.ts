import { useEffect, useEffectEvent, useRef } from 'react';

import { loadHistory } from '@/messages/requests';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';
import { selectIsConnected } from '@/store/selectIsConnected';

/** Returns what to call when the reader comes near the oldest message. */
export const useOlderPages = ({ chatId, chatType }: ChatRef) => {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const isConnected = useAppSelector(selectIsConnected);
  const isLoading = useRef(false);
  /** The reader waits for a page that didn't come. */
  const isMissing = useRef(false);

  const oldestToAskFor = () => {
    const { ids, hasMore } = selectLoadedChat(chatKey(chatId, chatType))(getState());
    // A message that was never sent tells the server nothing.
    return hasMore ? ids.find((id) => id > 0) : undefined;
  };

  const loadOlder = async () => {
    const oldest = oldestToAskFor();
    if (isLoading.current || oldest === undefined) return;
    isLoading.current = true;
    await dispatch(loadHistory(chatId, chatType, oldest));
    isLoading.current = false;
    isMissing.current = oldestToAskFor() === oldest;
  };

  const catchUp = useEffectEvent(() => {
    if (isMissing.current) void loadOlder();
  });
  useEffect(() => {
    if (isConnected) catchUp();
  }, [isConnected]);

  return () => void loadOlder();
};
