import { router, usePathname } from 'expo-router';
import { useLayoutEffect, useRef } from 'react';

import { openChatFromAbove, openFromAbove } from '@/navigation/openFromAbove';
import { usePushNotifications } from '@/notifications/tapped/usePushNotifications';
import { useDismissActionSheet } from '@/ui/sheet';

/** Opens what a tapped notification is about, whatever the user sees at that moment. */
export const usePushOpening = () => {
  const path = usePathname();
  const current = useRef(path);
  useLayoutEffect(() => {
    current.current = path;
  }, [path]);

  // An open menu belongs to the screen beneath it.
  const closeMenu = useDismissActionSheet();
  usePushNotifications({
    currentPath: () => current.current,
    open(route) {
      closeMenu();
      openFromAbove(current.current, route);
    },
    openChat(chat) {
      closeMenu();
      openChatFromAbove(current.current, chat);
    },
    replace(route) {
      closeMenu();
      router.replace(route);
    },
  });
};
