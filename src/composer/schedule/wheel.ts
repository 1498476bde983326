// Where a wheel of rows stands: `offset` is the way that it was turned, in points.
import { clamp } from '@/lib/numbers';

export const ROW_HEIGHT = 40;

/** How long a turned wheel would roll on at its speed, in seconds. */
const ROLL_S = 0.2;
/** How much of the way past its ends a wheel follows the finger. */
const STRETCH = 0.25;

export const rowAt = (offset: number, count: number) => {
  'worklet';
  return clamp(Math.floor(offset / ROW_HEIGHT + 0.5), 0, count - 1);
};

/** Where the wheel comes to rest after the finger has left it at this speed. */
export const restingRow = (offset: number, velocity: number, count: number) => {
  'worklet';
  return rowAt(offset + velocity * ROLL_S, count);
};

/** As long as a wheel that slows down evenly takes from this speed. */
export const rollMs = (way: number, velocity: number) => {
  'worklet';
  return clamp((3000 * Math.abs(way)) / Math.abs(velocity || Infinity), 200, 800);
};

export const draggedTo = (offset: number, count: number) => {
  'worklet';
  const inside = clamp(offset, 0, (count - 1) * ROW_HEIGHT);
  return inside + (offset - inside) * STRETCH;
};
