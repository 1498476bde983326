/** How a drag up or down moves the page, and whether it closes the viewer. Points, and points a second. */

const DISMISS_DISTANCE_RATIO = 0.22;
const DISMISS_MIN_DISTANCE = 100;
const DISMISS_VELOCITY = 1000;
const CANCEL_VELOCITY = 400;

/** The spring of whatever returns to its place. */
export const SNAP_BACK = { damping: 22, stiffness: 220 };

const UPWARD_DAMPING = 0.15;
const SMALLEST_PAGE = 0.85;
const FAINTEST_BACKDROP = 0.15;
/** Of the window's height: from there on the backdrop fades no further. */
const FADE_RATIO = 0.6;

export const shouldDismissMedia = (dy: number, vy: number, height: number) => {
  'worklet';
  if (dy <= 0) return false;
  if (vy > DISMISS_VELOCITY) return true;
  if (vy < -CANCEL_VELOCITY) return false;
  return dy > Math.max(height * DISMISS_DISTANCE_RATIO, DISMISS_MIN_DISTANCE);
};

/** The page follows a finger downwards, and hardly upwards. */
export const draggedBy = (dy: number) => {
  'worklet';
  return dy < 0 ? dy * UPWARD_DAMPING : dy;
};

export const draggedLook = (dragY: number, height: number) => {
  'worklet';
  const way = Math.abs(dragY) / height;
  return {
    scale: 1 - (1 - SMALLEST_PAGE) * Math.min(way, 1),
    backdrop: 1 - (1 - FAINTEST_BACKDROP) * Math.min(way / FADE_RATIO, 1),
  };
};
