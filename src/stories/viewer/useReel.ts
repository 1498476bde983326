import { useLayoutEffect, useRef, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { putKeyboardAway } from '@/platform/typing/keyboard';
import { useIsMeant } from '@/ui/layout/JustOpened';

import {
  draggedBy,
  overlayOpacity,
  releaseTarget,
  SETTLE_SPRING,
  STORY_HOLD_MS,
  STORY_PAN_MIN_DISTANCE,
  STORY_TAP_MAX_DISTANCE,
  STORY_TAP_MAX_MS,
} from './gestures';
import { useStoryControls } from './pauses';
import type { StoryStage } from './stage';
import type { StoryViewerProps } from './StoryViewer';

interface ReelProps extends Pick<
  StoryViewerProps,
  'post' | 'frameIndex' | 'frameCount' | 'onClose'
> {
  stage: StoryStage;
  /** Touches do nothing. */
  isLocked: boolean;
}

/**
 * Where the story in view stands. When the queue changes around it, its index does, too, but neither the story
 * nor its neighbours move.
 */
const useSlot = (index: number, id: number | undefined) => {
  const [shown, setShown] = useState({ index, id, shift: 0 });
  if (index === shown.index && id === shown.id) return index + shown.shift;
  const isSame = id !== undefined && id === shown.id;
  const shift = shown.shift + (isSame ? shown.index - index : 0);
  setShown({ index, id, shift });
  return index + shift;
};

/** The stories side by side: where they are, and what fingers do with them. */
export function useReel({ post, frameIndex, frameCount, onClose, stage, isLocked }: ReelProps) {
  const slot = useSlot(Math.max(0, frameIndex), post?.id);
  const neighbours = {
    hasPrev: frameIndex > 0,
    hasNext: frameIndex >= 0 && frameIndex + 1 < frameCount,
  };
  const { slideW } = stage;
  const controls = useStoryControls();
  const offset = useSharedValue(-slot * slideW);
  /** Where it comes to rest. */
  const rest = useSharedValue(-slot * slideW);
  /** How far from there a finger has caught it. */
  const caught = useSharedValue(0);
  const [swipe, setSwipe] = useState<{ to: number } | null>(null);
  const last = useRef({ swipe, slideW });

  useLayoutEffect(() => {
    const place = -slot * slideW;
    const isSwipe = swipe !== last.current.swipe;
    const isResized = slideW !== last.current.slideW;
    last.current = { swipe, slideW };
    rest.set(place);
    // After a swipe it is on its way already, unless that led to nothing.
    if (isSwipe && !isResized) {
      if (swipe?.to !== slot) offset.set(withSpring(place, SETTLE_SPRING));
      return;
    }
    // A finger that holds it takes it there when it lets go.
    if (isResized || !controls.isDragged()) offset.set(place);
  }, [slot, slideW, swipe, offset, rest, controls]);

  // Whoever writes a comment wants to see the story again, not to leave it.
  const close = () => {
    if (!putKeyboardAway()) onClose();
  };
  const isMeant = useIsMeant();
  const tap = (x: number) => {
    if (!isMeant()) return;
    // It may close the viewer.
    cancelPress();
    if (!putKeyboardAway()) controls.tap(x, stage, neighbours);
  };
  const release = (target: ReturnType<typeof releaseTarget>) => {
    controls.drag(false);
    if (target === 'close') close();
    if (target === 'close' || target === 'rest') return;
    setSwipe({ to: slot + (target === 'next' ? 1 : -1) });
    if (target === 'next' ? neighbours.hasNext : neighbours.hasPrev) controls.step(target);
  };
  const { drag, hold } = controls;

  const panning = Gesture.Pan()
    .enabled(!isLocked)
    .maxPointers(1)
    .minDistance(STORY_PAN_MIN_DISTANCE)
    .onStart(() => {
      caught.set(offset.get() - rest.get());
      scheduleOnRN(drag, true);
    })
    .onUpdate(({ translationX, translationY }) => {
      const way = draggedBy(translationX, translationY, neighbours);
      offset.set(rest.get() + caught.get() + way);
    })
    .onEnd(({ translationX, translationY, velocityX }, isCompleted) => {
      const released = { x: translationX, y: translationY, speed: velocityX };
      const target = isCompleted ? releaseTarget(released, slideW, neighbours) : 'rest';
      const isSwipe = target === 'next' || target === 'prev';
      if (isSwipe) rest.set(rest.get() + (target === 'next' ? -slideW : slideW));
      const velocity = isSwipe ? velocityX : 0;
      offset.set(withSpring(rest.get(), { ...SETTLE_SPRING, velocity }));
      scheduleOnRN(release, target);
    });

  const holding = Gesture.LongPress()
    .enabled(!isLocked)
    .minDuration(STORY_HOLD_MS)
    .onStart(() => scheduleOnRN(hold, true))
    .onEnd(() => scheduleOnRN(hold, false));

  const tapping = Gesture.Tap()
    .enabled(!isLocked)
    .maxDuration(STORY_TAP_MAX_MS)
    .maxDistance(STORY_TAP_MAX_DISTANCE)
    .onEnd(({ x }, isCompleted) => {
      if (isCompleted) scheduleOnRN(tap, x + stage.stageLeft);
    });

  /** What lies over the story goes while that is moved aside. */
  const fading = useAnimatedStyle(() => ({
    opacity: overlayOpacity((offset.get() - rest.get()) / slideW),
  }));

  return {
    slot,
    neighbours,
    offset,
    fading,
    close,
    gesture: Gesture.Simultaneous(panning, Gesture.Exclusive(holding, tapping)),
  };
}

export type Reel = ReturnType<typeof useReel>;
