import { useRef } from 'react';

import { isSavedChat } from '@/chats/chatLabels';
import { sendTyping } from '@/chats/typing/subscriptions';
import { selectMyUserId } from '@/session/selectors';
import type { ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

const PAUSE_MS = 3000;

/** To be called at every change: the others hear of it once in a while. */
export const useTypingSignal = ({ chatId, chatType }: ChatRef) => {
  const dispatch = useAppDispatch();
  const isSaved = isSavedChat(chatType, chatId, useAppSelector(selectMyUserId));
  const sentAt = useRef(0);
  return () => {
    if (isSaved || Date.now() - sentAt.current <= PAUSE_MS) return;
    sentAt.current = Date.now();
    dispatch(sendTyping(chatId, chatType));
  };
};
