import { useRef, type RefObject } from 'react';
import { type View } from 'react-native';

import type { GrowthHandlers } from '@/bubble/types';
import { config } from '@/lib/config';
import type { Rect } from '@/lib/geometry';
import { GROWS } from '@/platform/lists/growth';
import { measureView } from '@/platform/measureView';
import { useReducedMotion } from '@/platform/reducedMotion';
import { useWindowSize } from '@/platform/windowSize';
import type { InvertedListHandle } from '@/ui/list/InvertedList';
import { useStableFunctions } from '@/ui/useStableFunctions';
import { GROW_MARGIN, type GrowBounds, grownDiameter, growScroll } from '@/voice/videoNotes/growth';

interface Place {
  list: RefObject<InvertedListHandle | null>;
  /** Ends where the composer begins. */
  area: RefObject<View | null>;
  headerBottom: number;
  columnWidth: number;
}

/** Even in the lowest window. */
const LEAST_SIZE = 112;

/** The circle of the newest message can't go lower than it stands at the end of the list. */
const aboveNewest = (
  bounds: GrowBounds,
  { y, height }: Rect,
  scrollOffset: number,
): GrowBounds => ({
  ...bounds,
  composerTop: Math.min(bounds.composerTop, y + height - scrollOffset + GROW_MARGIN),
});

/**
 * Scrolls a growing video note to where it fits, and keeps in place what is read beside one that shrinks. The
 * list holds the reader's place all the same.
 */
export const useVideoNoteGrowth = ({ list, area, headerBottom, columnWidth }: Place) => {
  const window = useWindowSize();
  const isSmooth = !useReducedMotion();
  /** The note that shrinks because the user has started another one. */
  const shrinking = useRef<{ y: number; loss: number } | null>(null);

  const measure = (circle: View, then: (row: Rect, bounds: GrowBounds) => void) =>
    measureView(area.current, ({ y, height }) =>
      measureView(circle, (row) =>
        then(row, {
          // A bar may stand under the header.
          headerBottom: Math.max(headerBottom, y),
          composerTop: height > 0 ? y + height : window.height,
        }),
      ),
    );

  return useStableFunctions<GrowthHandlers>({
    onPlayStart: (circle, { isLastRow, isGrown, isSeen }, grow) =>
      measure(circle, (row, bounds) => {
        const { videoNoteGrowRatio: ratio, videoNoteGrowMaxSize: cap } = config;
        const scrollOffset = list.current?.offsetNow ?? 0;
        const room = isLastRow ? aboveNewest(bounds, row, scrollOffset) : bounds;
        // On a phone that lies on its side it may have to get smaller, so that all of it can be seen.
        const grown = Math.max(
          LEAST_SIZE,
          grownDiameter({ width: columnWidth }, room, ratio, cap, GROW_MARGIN),
        );
        const plan = { row, bounds, isLastRow, scrollOffset, margin: GROW_MARGIN, grown };
        const scrollDelta = isSeen ? growScroll(plan) : null;
        const growth = grown - row.height;
        if (scrollDelta !== null && Math.abs(growth) < 1) {
          list.current?.scrollToOffset(Math.max(0, scrollOffset + scrollDelta), !isGrown);
        } else if (scrollDelta !== null) {
          // It keeps its lower edge, so by itself its middle goes up.
          const way = scrollDelta - growth / 2;
          const other = shrinking.current;
          const lossBelow = other && other.y > row.y ? other.loss : 0;
          list.current?.scrollWithGrowth({ view: circle, growth, way, lossBelow });
        }
        grow(grown, isSmooth && !isGrown);
      }),

    onPlayEnd: (circle, size, shrink) =>
      measure(circle, (row, { headerBottom, composerTop }) => {
        const bottom = row.y + row.height;
        const isSeen = row.y < composerTop && bottom > headerBottom;
        const growth = size - row.height;
        if (isSeen && bottom > composerTop) {
          // Its lower edge is out of sight: the upper one keeps its place, with all that is above it.
          list.current?.scrollWithGrowth({ view: circle, growth, way: growth / 2, lossBelow: 0 });
        }
        const own = { y: row.y, loss: -growth };
        shrinking.current = own;
        setTimeout(() => {
          if (shrinking.current === own) shrinking.current = null;
        }, GROWS.transitionDuration);
        shrink(isSeen && isSmooth);
      }),
  });
};
