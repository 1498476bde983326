/** The progress ring of a video note. Points count from the circle's upper left corner. */
import { clamp } from '@/lib/numbers';

export const RING_TOUCH_BAND = 28;

export const isOnRing = (x: number, y: number, size: number, band = RING_TOUCH_BAND) => {
  'worklet';
  return size > 0 && Math.hypot(x - size / 2, y - size / 2) >= size / 2 - band;
};

/** Clockwise from 12 o'clock: 0 to 1. */
export const ringProgressAt = (x: number, y: number, size: number) => {
  'worklet';
  const right = x - size / 2;
  const down = y - size / 2;
  if (size <= 0 || (right === 0 && down === 0)) return 0;
  const turn = Math.atan2(right, -down) / (2 * Math.PI);
  return turn < 0 ? turn + 1 : turn;
};

/** A finger that crosses 12 o'clock stays at the end or the start instead of jumping to the other. */
export const stepProgress = (previous: number, next: number) => {
  'worklet';
  const way = next - previous;
  const shorter = way > 0.5 ? way - 1 : way < -0.5 ? way + 1 : way;
  return clamp(previous + shorter, 0, 1);
};

export const ringTimeSec = (progress: number, duration: number) => {
  'worklet';
  return duration > 0 ? clamp(progress, 0, 1) * duration : 0;
};

/** How the two halves of a progress ring are turned, in degrees: first the right one fills, then the left. */
export const ringHalfRotations = (progress: number) => {
  'worklet';
  const share = Number.isFinite(progress) ? clamp(progress, 0, 1) : 0;
  const angle = share * 360;
  return {
    right: Math.min(angle - 180, 0),
    left: Math.max(angle - 180, 0),
    leftVisible: angle > 180,
    arcVisible: angle > 0,
  };
};
