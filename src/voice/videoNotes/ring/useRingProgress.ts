import { useEffect } from 'react';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';

import { getClipTime, subscribeClipTicks } from '../../playback/player';

/** Somewhat longer than from one report to the next. */
const AHEAD_MS = 100;

/** Where the held clip stands, from 0 to 1. Between two reports a playing one moves on by itself. */
export const useRingProgress = (isPlaying: boolean) => {
  const progress = useSharedValue(0);
  useEffect(() => {
    const follow = () => {
      const { currentTime, duration } = getClipTime();
      if (duration <= 0) return progress.set(0);
      progress.set(Math.min(1, currentTime / duration));
      if (!isPlaying) return;
      const soon = Math.min(1, (currentTime + AHEAD_MS / 1000) / duration);
      progress.set(withTiming(soon, { duration: AHEAD_MS, easing: Easing.linear }));
    };
    follow();
    return subscribeClipTicks(follow);
  }, [isPlaying, progress]);
  return progress;
};
