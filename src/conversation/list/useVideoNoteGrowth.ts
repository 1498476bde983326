import type { RefObject } from 'react';
import { useWindowDimensions, type View } from 'react-native';

import type { GrowthHandlers } from '@/bubble/types';
import { config } from '@/lib/config';
import { measureView } from '@/platform/measureView';
import type { TimelineListHandle } from '@/ui/list/TimelineList';
import { useStableFunctions } from '@/ui/useStableFunctions';
import { GROW_MARGIN, grownDiameter, growScroll } from '@/voice/videoNotes/growth';

interface Place {
  list: RefObject<TimelineListHandle | null>;
  /** Ends where the composer begins. */
  area: RefObject<View | null>;
  headerBottom: number;
  columnWidth: number;
}

/** Scrolls a growing video note to where it fits. The list holds the reader's place all the same. */
export const useVideoNoteGrowth = ({ list, area, headerBottom, columnWidth }: Place) => {
  const window = useWindowDimensions();
  return useStableFunctions<GrowthHandlers>({
    onPlayStart(circle, isLastRow, grow) {
      measureView(area.current, ({ y, height }) =>
        measureView(circle, (row) => {
          const bounds = {
            // A bar may stand under the header.
            headerBottom: Math.max(headerBottom, y),
            composerTop: height > 0 ? y + height : window.height,
          };
          const { videoNoteGrowRatio: ratio, videoNoteGrowMaxSize: cap } = config;
          const room = { width: columnWidth };
          const grown = grownDiameter(room, bounds, ratio, cap, GROW_MARGIN);
          // On a phone that lies on its side there may be less room than it has.
          if (grown <= row.height) return;
          const scrollOffset = list.current?.offset ?? 0;
          const plan = { row, bounds, isLastRow, scrollOffset, margin: GROW_MARGIN, grown };
          const { scrollDelta } = growScroll(plan);
          const growth = grown - row.height;
          if (scrollDelta !== undefined) {
            // It keeps its lower edge, so by itself its middle goes up.
            const way = scrollDelta - growth / 2;
            list.current?.scrollWithGrowth({ view: circle, growth, way });
          }
          grow(grown);
        }),
      );
    },
  });
};
