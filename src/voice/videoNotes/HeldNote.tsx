import { useEffect, useEffectEvent, useRef } from 'react';

import { useRowOnScreen } from '@/bubble/onScreen/registry';

import { ClipVideo, useHasBegun } from './ClipVideo';
import { RingScrubber } from './ring/RingScrubber';
import { useRingProgress } from './ring/useRingProgress';
import { VideoNoteProgressRing } from './ring/VideoNoteProgressRing';
import { useVideoSurface } from './useVideoSurface';
import type { ClipPhase } from '../playback/clip';

/** A window that is turned may take the note out of sight before anybody hears of the turn. */
const TURN_MS = 500;

interface HeldNoteProps {
  phase: ClipPhase;
  rowKey: string;
  /** The list may tell later that its row is on screen. */
  isStarting: boolean;
  size: number;
  /** What there is room for depends on it. */
  room: string;
  onGrow: (isSeen: boolean) => void;
  onShrink: () => void;
}

/** What a bubble shows and does only while the player holds its note. */
export function HeldNote({ phase, rowKey, isStarting, size, room, ...growth }: HeldNoteProps) {
  const hasBegun = useHasBegun(phase);
  const isOnScreen = useRowOnScreen(rowKey);
  const showsVideo = useVideoSurface(isOnScreen || isStarting);
  const progress = useRingProgress(phase === 'playing');
  const isActive = phase !== 'ended';

  const leftAt = useRef(-Infinity);
  useEffect(() => {
    if (isOnScreen) return () => void (leftAt.current = performance.now());
  }, [isOnScreen]);
  const grow = useEffectEvent(() => {
    const hasTurnedAway = performance.now() - leftAt.current < TURN_MS;
    growth.onGrow(isOnScreen || isStarting || hasTurnedAway);
  });
  const { onShrink } = growth;
  useEffect(() => {
    if (isActive) grow();
  }, [isActive, room]);
  useEffect(() => (isActive ? onShrink : undefined), [isActive, onShrink]);

  const hasRing = hasBegun && isActive;
  return (
    <>
      {showsVideo && <ClipVideo phase={phase} hasBegun={hasBegun} />}
      {hasRing && <VideoNoteProgressRing progress={progress} playing={phase !== 'paused'} />}
      {hasRing && phase !== 'loading' && <RingScrubber progress={progress} size={size} />}
    </>
  );
}
