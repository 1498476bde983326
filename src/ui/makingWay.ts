import { useEffect, useEffectEvent } from 'react';

import { createListeners } from '@/lib/listeners';

const { subscribe, tell } = createListeners();

/**
 * Menus, questions and windows lie above every screen, and close for what is opened from elsewhere: by a
 * tapped notification or a link.
 */
export const makeWay = () => tell();

/** How something closes for that. */
export const useMakingWay = (close: () => void, isOpen = true) => {
  const closeNow = useEffectEvent(close);
  useEffect(() => (isOpen ? subscribe(() => closeNow()) : undefined), [isOpen]);
};
