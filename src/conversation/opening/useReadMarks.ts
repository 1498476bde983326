import { useEffect, useEffectEvent, useRef } from 'react';

import { mayPinBoundary } from '@/chats/unread/boundary';
import { readChat } from '@/messages/requests';
import { useIsWatched } from '@/navigation/useIsWatched';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';
import type { RootState } from '@/store/types';

/** Answers true once for each opened chat. */
const useOpeningBoundaryPin = () => {
  const pinned = useRef<ChatKey | null>(null);
  return (key: ChatKey) => {
    const mayPin = mayPinBoundary(pinned.current, key, true);
    if (mayPin) pinned.current = key;
    return mayPin;
  };
};

/** Of a channel's posts only the number is known. */
const selectUnread =
  (key: ChatKey) =>
  ({ unread }: RootState) =>
    unread.byChat.get(key) ?? unread.channels[key];

/**
 * Marks the chat read when the user comes to it, and whatever arrives while they look at it. What hasn't been
 * loaded or counted yet would lose its place under the unread band.
 */
export const useReadMarks = ({ chatId, chatType }: ChatRef, isUpToDate: boolean) => {
  const key = chatKey(chatId, chatType);
  const dispatch = useAppDispatch();
  const { getState } = useAppStore();
  const mayPin = useOpeningBoundaryPin();
  const isReading = useIsWatched() && isUpToDate;
  const unread = useAppSelector(selectUnread(key));

  const markRead = useEffectEvent(() => {
    dispatch(readChat(chatId, chatType, { pinBoundary: mayPin(key) }));
  });
  useEffect(() => {
    if (isReading) markRead();
  }, [key, isReading]);
  useEffect(() => {
    // The mark above may have dealt with them already.
    if (isReading && selectUnread(key)(getState())) markRead();
  }, [key, isReading, unread, getState]);
};
