/** Screens change at once; the one before is hidden within the frame. */
export const afterTransition = (run: () => void) => {
  const frame = requestAnimationFrame(run);
  return () => cancelAnimationFrame(frame);
};
