/*
 * Reads the stories slice and turns its authors, together with the user's own id, into tiles, and
 * hands out the two dispatches that its callers need.
 */
import { useMemo } from 'react';

import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadStories } from './loadStories';
import { storiesActions } from './slice';
import { buildTiles } from './tiles';

/** What the row above the chats and the stack in the title share. */
export const useStoriesRow = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(selectMyUserId);
  const { authors, rowVisible } = useAppSelector(({ stories }) => stories);
  // The tiles keep their identity until the authors or the own id change, so other updates of the
  // slice don't rebuild them.
  const tiles = useMemo(() => buildTiles(authors, userId), [authors, userId]);
  return {
    tiles,
    rowVisible,
    refresh: () => void dispatch(loadStories()),
    expand: () => void dispatch(storiesActions.rowWanted()),
  };
};
