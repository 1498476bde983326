import { useEffect, useEffectEvent, useLayoutEffect } from 'react';

import { useKept } from '@/navigation/editors/useKept';

import type { Landing, ReadersPlace } from './useLanding';

/**
 * On a tablet, comments and the channel's information take the feed's place: whoever comes back from there goes
 * on reading where they were, and so does whoever turns the tablet.
 */
export const useReadersPlace = (channelId: number, landing: Landing) => {
  const [place, keep] = useKept<ReadersPlace | null>(`channelFeed:${channelId}`, 'place', null);
  const comeBack = useEffectEvent(() => {
    if (place) landing.comeBack(place);
  });
  const leave = useEffectEvent(() => keep(landing.place()));
  useEffect(() => comeBack(), []);
  // While the list is still there.
  useLayoutEffect(() => () => leave(), []);
};
