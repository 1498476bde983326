const FAR = 60;
const FAST = 800;

interface Way {
  translationX: number;
  translationY: number;
  /** In pixels a second. */
  velocityX: number;
  velocityY: number;
}

/** Whether a floating note that was dragged and let go leaves the screen. */
export const isFlungAway = ({ translationX, translationY, velocityX, velocityY }: Way) => {
  'worklet';
  const isFar = Math.abs(translationX) > FAR || Math.abs(translationY) > FAR;
  return isFar || Math.abs(velocityX) > FAST || Math.abs(velocityY) > FAST;
};
