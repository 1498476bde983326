import { useEffect, useState } from 'react';
import Animated from 'react-native-reanimated';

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
    return { show, isOpen: () => store.getState().stories.rowVisible };
  });

  return {
    isMoving: useIsMoving(isAway),
    // The first screen does without.
    header: hasOpened ? (
      <Animated.View style={[rowMoves, { height: isAway ? ROW_HEIGHT : 0 }]} />
    ) : undefined,
    onPullDown: () => handlers.show(true),
    onScroll(offset: number) {
      if (handlers.isOpen()) {
        if (offset > AWAY) handlers.show(false);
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
