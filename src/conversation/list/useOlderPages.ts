import { useEffect, useEffectEvent, useRef } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { loadHistory } from '@/messages/requests';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';

/** Returns what to call when the reader comes near the oldest message. */
export const useOlderPages = ({ chatId, chatType }: ChatRef) => {
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const isConnected = useAppSelector(selectIsConnected);
  const stopTrying = useRef(() => {});
  const isLoading = useRef(false);
  /** The reader waits for a page, which may not have come at the first attempt. */
  const isAwaited = useRef(false);

  const oldestToAskFor = () => {
    const { ids, hasMore } = selectLoadedChat(chatKey(chatId, chatType))(getState());
    // A message that was never sent tells the server nothing.
    return hasMore ? ids.find((id) => id > 0) : undefined;
  };

  const loadPage = async () => {
    const oldest = oldestToAskFor();
    isLoading.current = oldest !== undefined;
    const isDone = !oldest || !!(await dispatch(loadHistory(chatId, chatType, oldest)));
    isLoading.current = false;
    isAwaited.current = !isDone;
    return isDone;
  };

  const loadOlder = () => {
    if (isLoading.current) return;
    stopTrying.current();
    isAwaited.current = true;
    stopTrying.current = keepTrying(loadPage);
  };

  const goOn = useEffectEvent(() => {
    if (isAwaited.current) loadOlder();
  });
  useEffect(() => {
    if (!isConnected) return;
    goOn();
    return () => {
      stopTrying.current();
      isLoading.current = false;
    };
  }, [isConnected]);

  return loadOlder;
};
