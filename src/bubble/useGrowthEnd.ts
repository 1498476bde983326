import { useEffect, useEffectEvent, useRef } from 'react';

import type { Rect } from '@/lib/geometry';

import type { GrowthHandlers } from './types';

/** A video note that goes away while it is grown can't tell: its bubble ends the growth for it. */
export const useGrowthEnd = (growth?: Pick<GrowthHandlers, 'onPlayStart' | 'onPlayEnd'>) => {
  const isGrowing = useRef(false);
  const end = useEffectEvent(() => {
    if (isGrowing.current) growth?.onPlayEnd();
  });
  useEffect(() => () => end(), []);

  return {
    onPlayStart: (row: Rect, isLastRow: boolean) => {
      isGrowing.current = true;
      growth?.onPlayStart(row, isLastRow);
    },
    onPlayEnd: () => {
      isGrowing.current = false;
      growth?.onPlayEnd();
    },
  };
};
