/*
 * Reads a chat's identity from the store, its typing label included, and lets the store redraw the
 * caller only when a value in it differs, though each run of the selector builds a new object.
 */
import { useMemo } from 'react';

import { selectTypingLabel } from '@/chats/typing/selectors';
import { isEqual } from '@/lib/isEqual';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { chatIdentity } from './chatIdentity';

export const useChatIdentity = (chat: ChatRef) => {
  const { chatId, chatType } = chat;
  const selectTyping = useMemo(
    () => selectTypingLabel(chatKey(chatId, chatType), chatType === 'group'),
    [chatId, chatType],
  );
  return useAppSelector((state) => chatIdentity(state, chat, selectTyping(state)), isEqual);
};
