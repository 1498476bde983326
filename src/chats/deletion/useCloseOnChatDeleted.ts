import { useIsFocused, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';

import { TABS } from '@/navigation/openAboveTabs';
import { useChatSelection } from '@/navigation/paneSelection';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { closesOpenChat } from './rules';

/**
 * Leaves the conversation once the user has deleted its chat on this device. A screen that is covered
 * by another one waits until it is in front again.
 */
export function useCloseOnChatDeleted(chatKey: ChatKey, embedded: boolean) {
  const router = useRouter();
  const { select } = useChatSelection();
  const isInFront = useIsFocused() || embedded;
  const deletion = useAppSelector(({ chats }) => chats.deleted[chatKey]) ?? 0;
  const seen = useRef({ chatKey, deletion });

  useEffect(() => {
    if (seen.current.chatKey !== chatKey) seen.current = { chatKey, deletion };
    if (!isInFront || !closesOpenChat(deletion, seen.current.deletion)) return;
    // A stacked screen may have just been uncovered, and the router has to finish that way back first.
    const timer = setTimeout(() => {
      seen.current = { chatKey, deletion };
      if (embedded) select(null);
      else router.dismissTo(TABS);
    });
    return () => clearTimeout(timer);
  }, [chatKey, embedded, deletion, isInFront, select, router]);
}
