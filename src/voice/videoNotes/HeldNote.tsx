import { useEffect, useEffectEvent } from 'react';

import { useRowOnScreen } from '@/bubble/onScreen/registry';

import { ClipVideo, useHasBegun } from './ClipVideo';
import { RingScrubber } from './ring/RingScrubber';
import { useRingProgress } from './ring/useRingProgress';
import { VideoNoteProgressRing } from './ring/VideoNoteProgressRing';
import { useVideoSurface } from './useVideoSurface';
import type { ClipPhase } from '../playback/clip';

interface HeldNoteProps {
  phase: ClipPhase;
  rowKey: string;
  /** The list may tell later that its row is on screen. */
  isStarting: boolean;
  size: number;
  /** Only if it was seen when it began to play. */
  onGrow: () => void;
  onShrink: () => void;
}

/** What a bubble shows and does only while the player holds its note. */
export function HeldNote({ phase, rowKey, isStarting, size, ...growth }: HeldNoteProps) {
  const hasBegun = useHasBegun(phase);
  const isOnScreen = useRowOnScreen(rowKey);
  const showsVideo = useVideoSurface(isOnScreen || isStarting);
  const progress = useRingProgress(phase === 'playing');
  const isActive = phase !== 'ended';

  const grow = useEffectEvent(() => {
    if (isOnScreen || isStarting) growth.onGrow();
  });
  const { onShrink } = growth;
  useEffect(() => {
    if (!isActive) return;
    grow();
    return onShrink;
  }, [isActive, onShrink]);

  const hasRing = hasBegun && isActive;
  return (
    <>
      {showsVideo && <ClipVideo phase={phase} hasBegun={hasBegun} />}
      {hasRing && <VideoNoteProgressRing progress={progress} playing={phase !== 'paused'} />}
      {hasRing && phase !== 'loading' && <RingScrubber progress={progress} size={size} />}
    </>
  );
}
