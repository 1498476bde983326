import { useState, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';

import { ClipVideoView } from '@/platform/clips/ClipVideoView';

import type { ClipPhase } from '../playback/clip';
import { getVideoPlayer, subscribeVideoPlayer } from '../playback/player';

/** False until the clip is first heard. After a pause, it stays as it is while it starts again. */
export const useHasBegun = (phase: ClipPhase) => {
  const [hasBegun, setHasBegun] = useState(false);
  const begins = phase !== 'loading' && !hasBegun;
  if (begins) setHasBegun(true);
  return hasBegun || begins;
};

/** The playing video note. It lies over the note's poster, which is seen until there is something to show. */
export function ClipVideo({ hasBegun }: { hasBegun: boolean }) {
  const player = useSyncExternalStore(subscribeVideoPlayer, getVideoPlayer);
  return <ClipVideoView player={player} style={[StyleSheet.absoluteFill, !hasBegun && HIDDEN]} />;
}

const HIDDEN = { opacity: 0 };
