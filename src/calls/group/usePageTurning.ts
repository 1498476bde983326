import { useLayoutEffect, useRef } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';

import type { CallPaging } from './arrangement/paging';

const SWIPE_COMMIT_PX = 48;
const SWIPE_START_PX = 12;
const SWIPE_FAIL_PX = 40;
const SLIDE_FROM_PX = 40;
const SLIDE_MS = 200;

/** Pages of a gallery, turned by a finger; the new one slides in. */
export const usePageTurning = (paging: CallPaging | null, onPage: (page: number) => void) => {
  const page = paging?.page ?? 0;
  const turn = (by: 1 | -1) => {
    if (by > 0 ? paging?.hasNext : paging?.hasPrevious) onPage(page + by);
  };

  const seen = useRef(page);
  const slide = useSharedValue(0);
  useLayoutEffect(() => {
    if (page === seen.current) return;
    slide.set(page > seen.current ? SLIDE_FROM_PX : -SLIDE_FROM_PX);
    slide.set(withTiming(0, { duration: SLIDE_MS }));
    seen.current = page;
  }, [page, slide]);
  const sliding = useAnimatedStyle(() => ({ transform: [{ translateX: slide.get() }] }));

  const swipe = Gesture.Pan()
    .enabled(paging !== null)
    .activeOffsetX([-SWIPE_START_PX, SWIPE_START_PX])
    .failOffsetY([-SWIPE_FAIL_PX, SWIPE_FAIL_PX])
    .onStart(() => cancelPress())
    .onEnd(({ translationX }, isDone) => {
      if (isDone && Math.abs(translationX) >= SWIPE_COMMIT_PX)
        scheduleOnRN(turn, translationX < 0 ? 1 : -1);
    });

  return { turn, sliding, swipe };
};
