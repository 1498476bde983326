import { useLayoutEffect, useState } from 'react';
import type { ScrollView } from 'react-native';
import { useAnimatedRef, useScrollOffset, useSharedValue } from 'react-native-reanimated';

import { useStableFunctions } from '@/ui/useStableFunctions';

import { createPullDown, type HeaderBox } from './pullDown';

/** Connects a header's scroller with what decides where it rests. Without photos `box` is null. */
export const usePullDown = (box: HeaderBox | null) => {
  const [startAt] = useState(box?.range ?? 0);
  const scroller = useAnimatedRef<ScrollView>();
  // Both change together, or a header that is turned would flash.
  const y = useSharedValue(startAt);
  const range = useSharedValue(startAt);
  useScrollOffset(scroller, y);

  const { scrollTo } = useStableFunctions({
    scrollTo(to: number, animated: boolean) {
      scroller.current?.scrollTo({ y: to, animated });
      if (!animated) y.set(to);
    },
  });
  const [pull] = useState(() => createPullDown(scrollTo));
  useLayoutEffect(() => {
    range.set(box?.range ?? 0);
    pull.follow(box);
  }, [pull, range, box]);
  useLayoutEffect(() => pull.stop, [pull]);

  return { pull, y, range, startAt, scroller };
};
