/** What taps and drags on a story mean. Points, and points a second. */
import type { StoryStage } from './stage';

const STORY_PREV_ZONE_RATIO = 0.3;
export const STORY_TAP_MAX_MS = 250;
export const STORY_TAP_MAX_DISTANCE = 8;
export const STORY_HOLD_MS = 200;
export const STORY_PAN_MIN_DISTANCE = 8;
/** Downwards, to close the viewer. */
const SWIPE_THRESHOLD = 60;
/** Of the way to the next story. */
const SWIPE_COMMIT_RATIO = 0.25;
const FLING_VELOCITY = 500;
const MIN_FLING_TRAVEL = 12;
/** Beyond the first and the last story. */
const EDGE_RESIST = 0.35;
export const SETTLE_SPRING = { damping: 24, stiffness: 200, mass: 0.7, overshootClamping: true };

export interface Neighbours {
  hasPrev: boolean;
  hasNext: boolean;
}

/** `x` from the window's left edge. A card is surrounded by its neighbours, and a tap on itself stops it. */
export const tapTarget = (x: number, stage: StoryStage, { hasPrev, hasNext }: Neighbours) => {
  if (!stage.isCard) return x < STORY_PREV_ZONE_RATIO * stage.cardW ? 'prev' : 'next';
  if (x < stage.cardLeft) return hasPrev ? 'prev' : null;
  if (x < stage.cardLeft + stage.cardW) return 'pause';
  return hasNext ? 'next' : null;
};

/** How far the stories follow a finger that has gone `x` sideways and `y` downwards. */
export const draggedBy = (x: number, y: number, { hasPrev, hasNext }: Neighbours) => {
  'worklet';
  if (Math.abs(y) > Math.abs(x)) return 0;
  return (x > 0 ? hasPrev : hasNext) ? x : x * EDGE_RESIST;
};

interface Drag {
  x: number;
  y: number;
  /** Sideways. */
  speed: number;
}

export const releaseTarget = (
  { x, y, speed }: Drag,
  slideW: number,
  { hasPrev, hasNext }: Neighbours,
) => {
  'worklet';
  if (Math.abs(y) > Math.abs(x)) return y > SWIPE_THRESHOLD ? 'close' : 'rest';
  const isFling =
    Math.abs(speed) > FLING_VELOCITY && Math.abs(x) > MIN_FLING_TRAVEL && speed * x > 0;
  if (!isFling && Math.abs(x) <= SWIPE_COMMIT_RATIO * slideW) return 'rest';
  if (x < 0) return hasNext ? 'next' : 'rest';
  return hasPrev ? 'prev' : 'rest';
};

/** Of what lies over a story that is `away` steps from its place. */
export const overlayOpacity = (away: number) => {
  'worklet';
  return Math.max(0, 1 - 3 * Math.abs(away));
};
