import { useEffect, useState } from 'react';

import { TransitionView } from '@/platform/TransitionView';
import { useAppSelector, useAppStore } from '@/store/hooks';
import { ROW_HEIGHT, ROW_MOVE_MS, rowMoves } from '@/stories/row/height';
import { storiesActions } from '@/stories/row/slice';

/** A touch that hardly moves the list isn't meant to scroll it. */
const AWAY = ROW_HEIGHT + 20;

/**
 * Pulling the list down brings the row of stories above it; scrolling takes it away until the user is back at
 * the top. The list then reaches further up, and has as much room before its first chat: so the chats stay
 * under the finger.
 */
export const useStoriesAbove = () => {
  const store = useAppStore();
  const isOpen = useAppSelector(({ stories }) => stories.rowVisible);
  const [hasOpened, setHasOpened] = useState(isOpen);
  if (isOpen && !hasOpened) setHasOpened(true);
  const isAway = hasOpened && !isOpen;
  const [handlers] = useState(() => {
    const show = (visible: boolean) => store.dispatch(storiesActions.setRowVisible(visible));
    let last = 0;
    return {
      show,
      want: () => store.dispatch(storiesActions.rowWanted()),
      isOpen: () => store.getState().stories.rowVisible,
      goesDown(offset: number) {
        const before = last;
        last = offset;
        return offset > before;
      },
    };
  });

  return {
    isMoving: useIsMoving(isAway),
    // The first screen does without.
    header: hasOpened ? (
      <TransitionView style={[rowMoves, { height: isAway ? ROW_HEIGHT : 0 }]} />
    ) : undefined,
    onPullDown: handlers.want,
    onScroll(offset: number) {
      const goesDown = handlers.goesDown(offset);
      if (handlers.isOpen()) {
        // It may have been asked for from far down: on the way up it stays.
        if (goesDown && offset > AWAY) handlers.show(false);
      } else if (isAway && offset < ROW_HEIGHT) handlers.show(true);
    },
  };
};

const useIsMoving = (isAway: boolean) => {
  const [wasAway, setWasAway] = useState(isAway);
  useEffect(() => {
    const timer = setTimeout(() => setWasAway(isAway), ROW_MOVE_MS + 50);
    return () => clearTimeout(timer);
  }, [isAway]);
  return wasAway !== isAway;
};
