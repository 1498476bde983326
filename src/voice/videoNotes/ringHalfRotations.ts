/** How the two halves of a progress ring are turned, in degrees: first the right one fills, then the left. */
export const ringHalfRotations = (progress: number) => {
  'worklet';
  const share = Number.isFinite(progress) ? Math.min(1, Math.max(0, progress)) : 0;
  const angle = share * 360;
  return {
    right: Math.min(angle - 180, 0),
    left: Math.max(angle - 180, 0),
    leftVisible: angle > 180,
    arcVisible: angle > 0,
  };
};
