import { useLayoutEffect, useRef, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import {
  draggedBy,
  releaseTarget,
  SETTLE_SPRING,
  STORY_HOLD_MS,
  STORY_PAN_MIN_DISTANCE,
  STORY_TAP_MAX_DISTANCE,
  STORY_TAP_MAX_MS,
  type Neighbours,
} from './gestures';
import { useStoryControls } from './pauses';
import type { StoryStage } from './stage';

interface ReelProps {
  /** The place of the story in view among all places, which are `slideW` apart. */
  slot: number;
  stage: StoryStage;
  neighbours: Neighbours;
  /** Touches do nothing. */
  isLocked: boolean;
  onClose: () => void;
}

/** The stories side by side: where they are, and what fingers do with them. */
export function useReel(props: ReelProps) {
  const { slot, stage, neighbours, isLocked, onClose } = props;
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

  const release = (target: ReturnType<typeof releaseTarget>) => {
    controls.drag(false);
    if (target === 'close') onClose();
    if (target === 'close' || target === 'rest') return;
    setSwipe({ to: slot + (target === 'next' ? 1 : -1) });
    if (target === 'next' ? neighbours.hasNext : neighbours.hasPrev) controls.step(target);
  };
  const { drag, hold } = controls;
  const tap = (x: number) => controls.tap(x, stage, neighbours);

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

  return {
    offset,
    gesture: Gesture.Simultaneous(panning, Gesture.Exclusive(holding, tapping)),
  };
}
