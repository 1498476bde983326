/*
 * Turns the pages of a gallery by a sideways drag or through the returned turn, and animates the
 * page that arrives. A turn only asks for a page through onPage. The slide starts once the new
 * page comes back in paging, so a page that changes for another reason slides in too.
 */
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
  const page = paging?.page ?? null;
  const turn = (by: 1 | -1) => {
    if (paging && (by > 0 ? paging.hasNext : paging.hasPrevious)) onPage(paging.page + by);
  };

  const seen = useRef(page);
  const slide = useSharedValue(0);
  // A layout effect, so that the starting offset is set before the new page is painted.
  useLayoutEffect(() => {
    const before = seen.current;
    seen.current = page;
    // What covers the gallery and goes again turns no page.
    if (page === null || before === null || page === before) return;
    // From page 2 to 3 the content jumps 40 px to the right and glides back to 0; from 3 to 2 it
    // comes from the left.
    slide.set(page > before ? SLIDE_FROM_PX : -SLIDE_FROM_PX);
    slide.set(withTiming(0, { duration: SLIDE_MS }));
  }, [page, slide]);
  const sliding = useAnimatedStyle(() => ({ transform: [{ translateX: slide.get() }] }));

  // 12 px sideways starts the drag, while 40 px up or down before that gives it up.
  const swipe = Gesture.Pan()
    .enabled(page !== null)
    .activeOffsetX([-SWIPE_START_PX, SWIPE_START_PX])
    .failOffsetY([-SWIPE_FAIL_PX, SWIPE_FAIL_PX])
    .onStart(() => cancelPress())
    .onEnd(({ translationX }, isDone) => {
      // A cancelled drag turns nothing. One of -60 px passes the 48 px limit and asks for the next
      // page, on the React thread, where onPage belongs.
      if (isDone && Math.abs(translationX) >= SWIPE_COMMIT_PX)
        scheduleOnRN(turn, translationX < 0 ? 1 : -1);
    });

  return { turn, sliding, swipe };
};
