import { useLayoutEffect, useState } from 'react';
import type { ScrollView } from 'react-native';
import {
  useAnimatedReaction,
  useAnimatedRef,
  useScrollOffset,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useStableFunctions } from '@/ui/useStableFunctions';

import { CLOSED, opennessAt } from './geometry';
import { createPullDown, type HeaderBox } from './pullDown';

/** Connects a header's scroller with what decides where it rests. Without photos `box` is null. */
export const usePullDown = (box: HeaderBox | null) => {
  const range = box?.range ?? 0;
  const [startAt] = useState(range);
  const scroller = useAnimatedRef<ScrollView>();
  /** Followed by all that fades. */
  const y = useSharedValue(startAt);
  useScrollOffset(scroller, y);

  const { scrollTo } = useStableFunctions({
    scrollTo(to: number, animated: boolean) {
      scroller.current?.scrollTo({ y: to, animated });
      if (!animated) y.set(to);
    },
  });
  const [pull] = useState(() => createPullDown(scrollTo));
  useLayoutEffect(() => pull.follow(box), [pull, box]);
  useLayoutEffect(() => pull.stop, [pull]);

  const [openness, setOpenness] = useState(CLOSED);
  useAnimatedReaction(
    () => opennessAt(y.get(), range),
    (now, before) => {
      if (now !== before) scheduleOnRN(setOpenness, now);
    },
  );

  return { pull, y, openness, startAt, scroller };
};
