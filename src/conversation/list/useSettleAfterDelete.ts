import { useLayoutEffect, useRef, type RefObject } from 'react';

import type { InvertedListHandle } from '@/ui/list/InvertedList';

import { NEAR_BOTTOM_PX } from './reveal';

/** A message deleted near the newest one leaves the list at its newest end, however late it goes. */
export const useSettleAfterDelete = (list: RefObject<InvertedListHandle | null>, count: number) => {
  const prevCount = useRef(count);
  const confirmedAt = useRef<number | null>(null);

  useLayoutEffect(() => {
    const isShorter = count < prevCount.current;
    prevCount.current = count;
    if (!isShorter || !list.current) return;
    const offset = confirmedAt.current ?? list.current.offset;
    confirmedAt.current = null;
    if (offset < NEAR_BOTTOM_PX) list.current.scrollToOffset(0, true);
  }, [count, list]);

  return {
    rememberOffset() {
      confirmedAt.current ??= list.current?.offset ?? null;
    },
    forgetOffset() {
      confirmedAt.current = null;
    },
  };
};
