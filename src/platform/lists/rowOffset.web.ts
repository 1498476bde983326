import { SETTLE_MS, type RowOffset, type SwipedRow } from './rowTouch';

interface BrowserOffset extends RowOffset {
  /** They are told of each place: the row, and the buttons that come after it. */
  movers: Set<(offset: number) => void>;
  /** Ends the motion that is under way. */
  stop?: () => void;
}

export const makeOffset = (): RowOffset => {
  let place = 0;
  const offset: BrowserOffset = {
    movers: new Set(),
    get: () => place,
    set(to) {
      offset.stop?.();
      place = to;
      offset.movers.forEach((move) => move(to));
    },
  };
  return offset;
};

/** Calls `move` at once, and whenever the row has moved. Returns how to stop that. */
export const followOffset = (offset: RowOffset, move: (offset: number) => void) => {
  const { movers } = offset as BrowserOffset;
  movers.add(move);
  move(offset.get());
  return () => void movers.delete(move);
};

const isStill = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

const easeOut = (progress: number) => 1 - (1 - progress) ** 3;

export const settleRow = ({ offset, setMoved }: SwipedRow, target: number) => {
  const row = offset as BrowserOffset;
  const from = row.get();
  const start = performance.now();
  const goOn = () => {
    const passed = performance.now() - start;
    const isThere = from === target || isStill();
    const progress = isThere ? 1 : Math.min(1, passed / SETTLE_MS);
    row.set(from + (target - from) * easeOut(progress));
    if (progress === 1) {
      if (target === 0) setMoved(false);
      return;
    }
    const frame = requestAnimationFrame(goOn);
    row.stop = () => cancelAnimationFrame(frame);
  };
  goOn();
};
