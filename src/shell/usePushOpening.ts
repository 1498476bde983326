import { router, usePathname } from 'expo-router';
import { useLayoutEffect, useRef } from 'react';

import { openFromAbove, openPushedChat } from '@/navigation/openFromAbove';
import { usePushNotifications } from '@/notifications/tapped/usePushNotifications';

/** Opens what a tapped notification is about, whatever the user sees at that moment. */
export const usePushOpening = () => {
  const path = usePathname();
  const current = useRef(path);
  useLayoutEffect(() => {
    current.current = path;
  }, [path]);

  usePushNotifications({
    currentPath: () => current.current,
    open: (route) => openFromAbove(current.current, route),
    openChat: (chat) => openPushedChat(current.current, chat),
    replace: (route) => router.replace(route),
  });
};
