import { useLayoutEffect, useRef, useState } from 'react';

import { NEAR_BOTTOM_PX } from '../list/reveal';

/** The server's ids grow with time, those of unsent messages are negative. Null while nothing has reached it. */
const newestPersistedId = (ids: readonly number[]) => {
  let newest = 0;
  for (const id of ids) if (id > newest) newest = id;
  return newest || null;
};

const newerCount = (ids: readonly number[], reference: number | null) => {
  if (reference === null) return 0;
  let count = 0;
  for (const id of ids) if (id > reference) count++;
  return count;
};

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
