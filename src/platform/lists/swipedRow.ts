import { settleRow } from './rowOffset';
import type { SwipedRow } from './rowTouch';

/** Moves it with the finger, which has come so far since the row stood at `from`. False: it can't go there. */
export const dragRow = ({ offset, width }: SwipedRow, from: number, way: number) => {
  'worklet';
  const to = Math.max(-width, Math.min(from + way, 0));
  if (to === offset.get()) return false;
  offset.set(to);
  return true;
};

/** The finger has gone; `velocity` is its last, in pixels a second. */
export const releaseRow = (row: SwipedRow, velocity = 0) => {
  'worklet';
  const offset = row.offset.get();
  const target = offset < -row.width / 2 ? -row.width : 0;
  // A finger that was going the other way gives no impetus: the row never bounces.
  const isOnItsWay = velocity * (target - offset) > 0;
  settleRow(row, target, isOnItsWay ? velocity : 0);
};
