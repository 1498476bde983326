import { clamp } from '@/lib/numbers';

const MAX_ZOOM = 3;
/** Above it a photo counts as zoomed; one that is let go below it returns to its size. */
const ZOOMED_EPSILON = 1.01;
const MIN_LIVE_ZOOM = 0.8;

export const isZoomed = (scale: number) => {
  'worklet';
  return scale > ZOOMED_EPSILON;
};

/** While two fingers hold it. */
export const pinchedScale = (saved: number, factor: number) => {
  'worklet';
  return clamp(saved * factor, MIN_LIVE_ZOOM, MAX_ZOOM);
};

/** Each turn of a wheel stands for itself, so it never leaves the photo smaller than it is. */
export const wheeledScale = (saved: number, factor: number) => clamp(saved * factor, 1, MAX_ZOOM);

/** How far a zoomed photo may lie from the middle, along a side of its page. */
export const withinPage = (offset: number, scale: number, side: number) => {
  'worklet';
  const limit = Math.max(0, ((scale - 1) * side) / 2);
  return clamp(offset, -limit, limit);
};
