/** How much a point of the wheel enlarges. */
const STRENGTH = 0.01;
/** A mouse's wheel turns by a hundred points at once. */
const LARGEST_STEP = 25;

export const onWheelZoom = (listener: (factor: number) => void) => {
  const onWheel = (event: WheelEvent) => {
    if (!event.ctrlKey) return;
    // Otherwise the browser enlarges the whole page.
    event.preventDefault();
    const step = Math.max(-LARGEST_STEP, Math.min(event.deltaY, LARGEST_STEP));
    listener(Math.exp(-step * STRENGTH));
  };
  addEventListener('wheel', onWheel, { passive: false });
  return () => removeEventListener('wheel', onWheel);
};
