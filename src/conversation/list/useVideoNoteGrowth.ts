import {
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
  type RefObject,
} from 'react';
import { useWindowDimensions, type View } from 'react-native';

import type { GrowthHandlers } from '@/bubble/types';
import { config } from '@/lib/config';
import { measureView } from '@/platform/measureView';
import { onKeyboardSettled } from '@/platform/typing/keyboard';
import type { TimelineListHandle } from '@/ui/list/TimelineList';
import { useStableFunctions } from '@/ui/useStableFunctions';
import { GROW_MARGIN, grownDiameter, growScroll } from '@/voice/videoNotes/growth';

const LAYOUT_COMES_MS = 60;
const SHRINKS_MS = 320;

/**
 * Scrolls a growing video note to where it fits. Meanwhile the list doesn't hold the reader's place, which would
 * work against that.
 */
export const useVideoNoteGrowth = (
  list: RefObject<TimelineListHandle | null>,
  area: RefObject<View | null>,
  headerBottom: number,
) => {
  const window = useWindowDimensions();
  const [holdPosition, setHoldPosition] = useState(true);
  const target = useRef<number | null>(null);
  const restoring = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { bottom: areaBottom, measure: measureArea } = useAreaBottom(area);

  const goToTarget = () => {
    if (target.current !== null) list.current?.scrollToOffset(target.current, true);
    target.current = null;
  };
  useLayoutEffect(() => {
    if (!holdPosition) goToTarget();
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [holdPosition]);
  useEffect(() => () => clearTimeout(restoring.current), []);

  const getGrowBounds = () => ({
    headerBottom,
    composerTop: areaBottom.current ?? window.height,
  });

  const handlers = useStableFunctions<GrowthHandlers>({
    getGrowBounds,
    onPlayStart(row, isLastRow) {
      const bounds = getGrowBounds();
      const { videoNoteGrowRatio: ratio, videoNoteGrowMaxSize: cap } = config;
      const grown = grownDiameter(window, bounds, ratio, cap, GROW_MARGIN);
      const scrollOffset = list.current?.offset ?? 0;
      const growth = { row, bounds, isLastRow, scrollOffset, margin: GROW_MARGIN, grown };
      const { scrollDelta } = growScroll(growth);
      target.current = scrollDelta === undefined ? null : Math.max(0, scrollOffset + scrollDelta);
      clearTimeout(restoring.current);
      if (holdPosition) setHoldPosition(false);
      else goToTarget();
    },
    onPlayEnd() {
      clearTimeout(restoring.current);
      restoring.current = setTimeout(() => setHoldPosition(true), SHRINKS_MS);
    },
  });
  return { handlers, holdPosition, measureArea };
};

/** In window coordinates. The keyboard moves it. */
const useAreaBottom = (area: RefObject<View | null>) => {
  const bottom = useRef<number | null>(null);
  const measure = () =>
    measureView(area.current, ({ y, height }) => {
      if (height > 0) bottom.current = y + height;
    });
  const measureNow = useEffectEvent(measure);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const stopListening = onKeyboardSettled(() => {
      timer = setTimeout(measureNow, LAYOUT_COMES_MS);
    });
    return () => {
      clearTimeout(timer);
      stopListening();
    };
  }, []);
  return { bottom, measure };
};
