import { useLayoutEffect, useState } from 'react';

import { useAppSelector, useAppStore } from '@/store/hooks';

import { audioPlaybackActions as actions } from '../playback/slice';

let bubbles = 0;

/**
 * The app has one video for all video notes. Tells whether the caller may show it: it gets it as soon as it
 * wants it and no other bubble has it, and lets go of it when it doesn't want it any more.
 */
export const useVideoSurface = (isWanted: boolean) => {
  const { dispatch, getState } = useAppStore();
  const [bubble] = useState(() => `bubble ${++bubbles}`);
  const viewer = useAppSelector(({ audioPlayback }) => audioPlayback.videoViewer);

  useLayoutEffect(() => {
    // Another one may have taken it since this was drawn.
    const isFree = getState().audioPlayback.videoViewer === null;
    if (isWanted && isFree) dispatch(actions.videoViewerClaimed(bubble));
    if (!isWanted) dispatch(actions.videoViewerReleased(bubble));
  }, [dispatch, getState, bubble, isWanted, viewer]);
  useLayoutEffect(
    () => () => void dispatch(actions.videoViewerReleased(bubble)),
    [dispatch, bubble],
  );
  return isWanted && viewer === bubble;
};
