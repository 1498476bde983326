import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';

import { useLeaveAll } from '@/navigation/useLeave';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';
import { useDropQuestion } from '@/ui/sheet';

import { closesOpenChat } from './rules';

/**
 * Leaves a chat's view once the user has deleted the chat on this device, or somebody the channel. A screen that
 * is covered by another one waits until it is in front again.
 */
export function useCloseOnChatDeleted(chatKey: ChatKey, embedded: boolean) {
  const leave = useLeaveAll(embedded);
  const dropQuestion = useDropQuestion();
  const close = useEffectEvent(() => {
    dropQuestion();
    leave();
  });
  const isInFront = useIsFocused();
  const deletion = useAppSelector(({ chats }) => chats.deleted[chatKey]) ?? 0;
  const seen = useRef({ chatKey, deletion });

  useEffect(() => {
    if (seen.current.chatKey !== chatKey) seen.current = { chatKey, deletion };
    if (!isInFront || !closesOpenChat(deletion, seen.current.deletion)) return;
    // A stacked screen may have just been uncovered, and the router has to finish that way back first.
    const timer = setTimeout(() => {
      seen.current = { chatKey, deletion };
      close();
    });
    return () => clearTimeout(timer);
  }, [chatKey, deletion, isInFront]);
}
