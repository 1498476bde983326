/*
 * Turns touches on one button into callbacks. A press held for HOLD_MS starts a take, or sends it
 * if one is already locked; while the finger stays down, its slide drives the two offsets, and
 * lifting it reports an outcome. A shorter touch counts as a tap. The gesture callbacks run as
 * worklets, so their state lives in shared values and they reach the React functions only through
 * scheduleOnRN.
 */
import { useEffect } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { type SharedValue, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { SPRING_BACK } from '@/ui/sheet/motion';
import { useStableFunctions } from '@/ui/useStableFunctions';

import {
  AXIS_FLOOR,
  claimAxis,
  type HoldAxis,
  holdOffset,
  holdOutcome,
  type HoldOutcome,
  isLockTriggered,
  lockRise,
} from './holdGesture';

const HOLD_MS = 200;

export interface HoldGestureProps {
  /** The finger moves them: to the left to cancel, up to lock. */
  offset: SharedValue<number>;
  lockOffset: SharedValue<number>;
  lockTrigger: number;
  /** The take goes on without a finger. */
  locked: boolean;
  onStart: () => void;
  onRelease: (outcome: HoldOutcome) => void;
  onLock: () => void;
  /** Of a locked take. */
  onSendNow: () => void;
  /** Asked for with a tap, while nothing is recorded. */
  onModeToggle: () => void;
}

/** What a finger does on the record button. */
export const useHoldGesture = (props: HoldGestureProps) => {
  const { offset, lockOffset, lockTrigger, locked } = props;
  const { onStart, onRelease, onLock, onSendNow, onModeToggle } = useStableFunctions({
    onStart: props.onStart,
    onRelease: props.onRelease,
    onLock: props.onLock,
    onSendNow: props.onSendNow,
    onModeToggle: props.onModeToggle,
  });
  // The worklets read this copy, not the prop; the effect below updates it after a render that
  // changes `locked`.
  const isLocked = useSharedValue(locked);
  const isHeld = useSharedValue(false);
  const hasLocked = useSharedValue(false);
  const axis = useSharedValue<HoldAxis>('none');
  useEffect(() => isLocked.set(locked), [isLocked, locked]);

  const hold = Gesture.Pan()
    .activateAfterLongPress(HOLD_MS)
    .onBegin(() => {
      offset.set(0);
      lockOffset.set(0);
      hasLocked.set(false);
      axis.set('none');
    })
    .onStart(() => {
      if (isLocked.get()) return scheduleOnRN(onSendNow);
      isHeld.set(true);
      scheduleOnRN(onStart);
    })
    .onUpdate(({ translationX, translationY }) => {
      // Once the lock has triggered, the finger no longer moves anything, though its release is
      // still reported.
      if (!isHeld.get() || hasLocked.get()) return;
      const before = axis.get();
      const claimed = claimAxis(before, translationX, translationY);
      axis.set(claimed);
      const slide = holdOffset(translationX);
      const rise = lockRise(translationY);
      if (claimed === 'none') {
        offset.set(Math.min(slide, AXIS_FLOOR));
        lockOffset.set(Math.min(rise, AXIS_FLOOR));
      } else if (claimed === 'cancel') {
        // Only the update that claims the axis starts this spring; later ones would restart it.
        if (before === 'none') lockOffset.set(withSpring(0, SPRING_BACK));
        offset.set(slide);
      } else {
        if (before === 'none') offset.set(withSpring(0, SPRING_BACK));
        lockOffset.set(rise);
        if (!isLockTriggered(rise, lockTrigger)) return;
        hasLocked.set(true);
        lockOffset.set(withSpring(0, SPRING_BACK));
        scheduleOnRN(onLock);
      }
    })
    .onFinalize((_, isLifted) => {
      // A touch lifted before HOLD_MS, or a hold that sent a locked take, never set `isHeld`, so
      // neither reports a release.
      if (!isHeld.get()) return;
      isHeld.set(false);
      const outcome = holdOutcome(hasLocked.get(), offset.get(), isLifted);
      offset.set(withSpring(0, SPRING_BACK));
      lockOffset.set(withSpring(0, SPRING_BACK));
      scheduleOnRN(onRelease, outcome);
    });
  const tap = Gesture.Tap().onEnd((_, isLifted) => {
    if (isLifted) scheduleOnRN(isLocked.get() ? onSendNow : onModeToggle);
  });
  // The tap is recognised only after the hold has failed, so one touch can't both start a take and
  // toggle the mode.
  return Gesture.Exclusive(hold, tap);
};
