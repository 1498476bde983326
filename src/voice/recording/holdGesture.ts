/** How a finger that holds the record button moves it: to the left to cancel, up to lock. In pixels. */
import { clamp } from '@/lib/numbers';

const CANCEL_MAX = 136;
const CANCEL_TRIGGER = 112;
const LOCK_MAX = 88;
export const LOCK_TRIGGER = 72;
/** Shorter ways don't tell yet where the finger is going. */
export const AXIS_FLOOR = 24;
const AXIS_MARGIN = 8;
const RESISTANCE = 0.2;

export type HoldAxis = 'none' | 'cancel' | 'lock';

/** What becomes of a take when the hold ends. */
export type HoldOutcome = 'locked' | 'cancel' | 'stop' | 'interrupted';

/** Follows the finger up to a point, and reluctantly from there. */
const follow = (drag: number, max: number) => {
  'worklet';
  if (drag <= 0) return 0;
  return drag <= max ? drag : max + (drag - max) * RESISTANCE;
};

export const holdOffset = (translationX: number) => {
  'worklet';
  return follow(-translationX, CANCEL_MAX);
};

export const cancelProgress = (offset: number) => {
  'worklet';
  return clamp(offset / CANCEL_TRIGGER, 0, 1);
};

export const isCancelTriggered = (offset: number) => {
  'worklet';
  return offset >= CANCEL_TRIGGER;
};

export const lockRise = (translationY: number) => {
  'worklet';
  return follow(-translationY, LOCK_MAX);
};

export const lockProgress = (rise: number, trigger = LOCK_TRIGGER) => {
  'worklet';
  return clamp(rise / trigger, 0, 1);
};

export const isLockTriggered = (rise: number, trigger = LOCK_TRIGGER) => {
  'worklet';
  return rise >= trigger;
};

/** Once claimed, it stays for the rest of the hold. */
export const claimAxis = (claimed: HoldAxis, x: number, y: number): HoldAxis => {
  'worklet';
  if (claimed !== 'none') return claimed;
  const left = Math.max(0, -x);
  const up = Math.max(0, -y);
  if (Math.max(left, up) < AXIS_FLOOR) return 'none';
  if (left > up + AXIS_MARGIN) return 'cancel';
  return up > left + AXIS_MARGIN ? 'lock' : 'none';
};

/** `isLifted` is false when the system has taken the touch away. */
export const holdOutcome = (isLocked: boolean, offset: number, isLifted: boolean): HoldOutcome => {
  'worklet';
  if (isLocked) return 'locked';
  if (isCancelTriggered(offset)) return 'cancel';
  return isLifted ? 'stop' : 'interrupted';
};
