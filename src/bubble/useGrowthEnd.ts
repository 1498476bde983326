import { useEffect, useEffectEvent, useRef } from 'react';

import type { GrowthHandlers } from './types';

type Handlers = Partial<Pick<GrowthHandlers, 'onPlayStart' | 'onPlayEnd'>>;

/** A video note that goes away while it is grown can't tell: its bubble ends the growth for it. */
export const useGrowthEnd = ({ onPlayStart, onPlayEnd }: Handlers) => {
  const isGrowing = useRef(false);
  const end = useEffectEvent(() => {
    if (isGrowing.current) onPlayEnd?.();
  });
  useEffect(() => () => end(), []);

  return {
    onPlayStart: (...growth: Parameters<GrowthHandlers['onPlayStart']>) => {
      isGrowing.current = true;
      onPlayStart?.(...growth);
    },
    onPlayEnd: () => {
      isGrowing.current = false;
      onPlayEnd?.();
    },
  };
};
