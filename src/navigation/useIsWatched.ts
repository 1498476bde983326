import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';

import { PASSING_MS, useIsInForeground } from '@/ui/useIsInForeground';

/** Whether the user looks at the screen that calls it: no other one covers it, and the app is in front. */
export const useIsWatched = () => {
  const isFocused = useIsFocused();
  const isInFront = useIsInForeground();
  /** A screen that is opened after the return is watched from the beginning. */
  const [hasStayed, setStayed] = useState(isInFront);
  // At once, since a phone keeps the timers of what isn't in front for later.
  if (hasStayed && !isInFront) setStayed(false);
  useEffect(() => {
    if (!isInFront) return;
    const timer = setTimeout(setStayed, PASSING_MS, true);
    return () => clearTimeout(timer);
  }, [isInFront]);
  return isFocused && isInFront && hasStayed;
};
