import { useIsFocused, usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';

import { useChatSelection } from '@/navigation/paneSelection';
import { routeSelection } from '@/navigation/routes';
import { isExpandedNow, useIsTablet } from '@/ui/layout/breakpoint';

/**
 * A chat that was opened on a folded phone moves beside the tabs of the unfolded one. Where they have no room for it
 * there, it stays as it is.
 */
export const useMoveToPane = () => {
  const router = useRouter();
  const url = usePathname();
  const isCovered = !useIsFocused();
  const { select } = useChatSelection();
  const isTablet = useIsTablet();
  const wasTablet = useRef(isTablet);

  const move = useEffectEvent(() => {
    const selection = isCovered && routeSelection(url);
    if (!selection) return;
    select(selection);
    router.dismissAll();
  });
  useEffect(() => {
    if (isTablet && !wasTablet.current && isExpandedNow()) move();
    wasTablet.current = isTablet;
  }, [isTablet]);
};
