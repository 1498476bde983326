/*
 * Measures the time between frames while active and logs a summary when that ends, by a change of
 * the flag or by unmounting. The counting goes through a shared value, so no frame causes a
 * render.
 */
import { useEffect } from 'react';
import { useFrameCallback, useSharedValue } from 'react-native-reanimated';

import { capturePerf } from '@/lib/clientLog';

import { accumulateFrame, emptyFrameStats, summarizeFrameStats } from './frameStats';

/** Those that were told of, since the app started. */
let takes = 0;

/** Tells the log how smooth the screen was while `isActive`. */
export const useCaptureFrameStats = (isActive: boolean) => {
  const stats = useSharedValue(emptyFrameStats());
  const counter = useFrameCallback(({ timeSincePreviousFrame }) => {
    // The first frame has none before it to measure from.
    if (timeSincePreviousFrame === null) return;
    stats.set(accumulateFrame(stats.get(), timeSincePreviousFrame));
  }, false);

  useEffect(() => {
    if (!isActive) return;
    stats.set(emptyFrameStats());
    const startedAt = performance.now();
    counter.setActive(true);
    return () => {
      counter.setActive(false);
      const summary = summarizeFrameStats(stats.get(), performance.now() - startedAt);
      // Takes too short for a summary don't use up a number.
      if (summary) capturePerf('video-note-take', { ...summary, take: ++takes });
    };
  }, [isActive, stats, counter]);
};
