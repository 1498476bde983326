import { useState, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { ClipVideoView } from '@/platform/clips/ClipVideoView';

import type { ClipPhase } from '../playback/clip';
import {
  getClipTime,
  getVideoPlayer,
  subscribeClipTicks,
  subscribeVideoPlayer,
} from '../playback/player';

/** False until the clip is first heard. After a pause, it stays as it is while it starts again. */
export const useHasBegun = (phase: ClipPhase) => {
  const [hasBegun, setHasBegun] = useState(false);
  const begins = phase !== 'loading' && !hasBegun;
  if (begins) setHasBegun(true);
  return hasBegun || begins;
};

const FADE_MS = 180;

const isNearEnd = () => {
  const { currentTime, duration } = getClipTime();
  return duration > 0 && currentTime > duration - FADE_MS / 1000;
};

interface ClipVideoProps {
  phase: ClipPhase;
  hasBegun: boolean;
}

/** The playing video note. It lies over the note's poster, which it comes out of and fades into. */
export function ClipVideo({ phase, hasBegun }: ClipVideoProps) {
  const player = useSyncExternalStore(subscribeVideoPlayer, getVideoPlayer);
  const isEnding = useSyncExternalStore(subscribeClipTicks, isNearEnd);
  const isOver = phase === 'ended' || (phase === 'playing' && isEnding);
  return (
    <Animated.View style={[motion.video, (!hasBegun || isOver) && motion.away]}>
      <ClipVideoView player={player} style={StyleSheet.absoluteFill} />
    </Animated.View>
  );
}

const motion = css.create({
  video: {
    ...StyleSheet.absoluteFill,
    opacity: 1,
    transitionProperty: 'opacity',
    transitionDuration: FADE_MS,
  },
  away: { opacity: 0 },
});
