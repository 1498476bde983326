// How far a row follows the finger that swipes it to the left. Runs on the UI thread.
import { clamp } from '@/lib/numbers';

/** The way of the finger that decides between a swipe and a scroll. */
export const SWIPE_ACTIVATION = 12;
/** Up to here the row keeps to the finger. */
const SWIPE_MAX = 72;
/** Letting go beyond it replies. */
const SWIPE_TRIGGER = 56;
const RESISTANCE = 0.2;

export const swipeOffset = (translationX: number) => {
  'worklet';
  const way = Math.max(0, -translationX);
  return way <= SWIPE_MAX ? way : SWIPE_MAX + (way - SWIPE_MAX) * RESISTANCE;
};

/** From 0 to 1, where letting go replies. */
export const swipeProgress = (offset: number) => {
  'worklet';
  return clamp(offset / SWIPE_TRIGGER, 0, 1);
};

export const isSwipeTriggered = (offset: number) => {
  'worklet';
  return offset >= SWIPE_TRIGGER;
};
