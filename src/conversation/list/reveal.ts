/** Closer than this to the newest message, the reader sees what comes. */
export const NEAR_BOTTOM_PX = 400;

interface RevealObservation {
  count: number;
  /** The user has sent it since the last observation, and the server doesn't have it yet. */
  newestIsOwnPendingSend: boolean;
  /** The distance from the newest end. */
  scrollOffset: number;
}

/**
 * Whether the list goes to what has come. `prevCount` is null before the list was first seen. Without a new
 * message, an own one has moved to the end: others had overtaken it, and now it is sent.
 */
export const shouldReveal = (
  prevCount: number | null,
  { count, newestIsOwnPendingSend, scrollOffset }: RevealObservation,
) => {
  if (prevCount === null || count < prevCount) return false;
  if (count > prevCount && newestIsOwnPendingSend) return true;
  // The first page of a chat isn't news.
  return prevCount > 0 && scrollOffset < NEAR_BOTTOM_PX;
};
