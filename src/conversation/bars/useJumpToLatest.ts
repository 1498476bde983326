import { useLayoutEffect, useRef, useState } from 'react';

import { newerCount, newestPersistedId } from './newer';
import { NEAR_BOTTOM_PX } from '../list/reveal';

const HIDDEN = { visible: false, reference: null as number | null };

/** `onScroll` gets the distance from the newest end, and stays the same function. */
export const useJumpToLatest = (ids: readonly number[]) => {
  const latestIds = useRef(ids);
  useLayoutEffect(() => {
    latestIds.current = ids;
  });
  const [jump, setJump] = useState(HIDDEN);
  const [onScroll] = useState(() => {
    let visible = false;
    return (offset: number) => {
      if (offset >= NEAR_BOTTOM_PX === visible) return;
      visible = !visible;
      setJump(visible ? { visible, reference: newestPersistedId(latestIds.current) } : HIDDEN);
    };
  });
  return { visible: jump.visible, count: newerCount(ids, jump.reference), onScroll };
};
