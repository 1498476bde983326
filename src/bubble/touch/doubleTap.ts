interface Tap {
  /** On the page. */
  x: number;
  y: number;
  /** Milliseconds. */
  at: number;
}

const INTERVAL_MS = 300;
const DISTANCE = 40;

/** Tells of each tap whether it makes a double one with the tap before. A third begins anew. */
export const createDoubleTap = () => {
  let first: Tap | null = null;
  return (tap: Tap) => {
    const isSecond =
      first !== null &&
      tap.at - first.at <= INTERVAL_MS &&
      Math.hypot(tap.x - first.x, tap.y - first.y) <= DISTANCE;
    first = isSecond ? null : tap;
    return isSecond;
  };
};
