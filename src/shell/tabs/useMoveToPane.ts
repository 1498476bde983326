import { useIsFocused, usePathname, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';

import { useChatSelection } from '@/navigation/paneSelection';
import { routeSelection } from '@/navigation/routes';
import { useIsTablet } from '@/ui/layout/breakpoint';

/** A chat that was opened on a folded phone goes on in the pane of the unfolded one. */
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
    if (isTablet && !wasTablet.current) move();
    wasTablet.current = isTablet;
  }, [isTablet]);
};
