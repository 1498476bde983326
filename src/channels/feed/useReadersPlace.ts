import { useEffect, useEffectEvent } from 'react';

import { useKept } from '@/navigation/useKept';

import type { Landing } from './useLanding';

/**
 * On a tablet, comments and the channel's information take the feed's place: whoever comes back from there goes
 * on reading where they were, and so does whoever turns the tablet.
 */
export const useReadersPlace = (channelId: number, landing: Landing) => {
  const [postId, keep] = useKept<number | null>(`channelFeed:${channelId}`, 'postId', null);
  const comeBack = useEffectEvent(() => {
    if (postId !== null) landing.land(postId, { isQuiet: true });
  });
  const leave = useEffectEvent(() => keep(landing.postInSight()));
  useEffect(() => {
    comeBack();
    return () => leave();
  }, []);
};
