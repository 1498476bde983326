import { makeMutable, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { SETTLE_MS, type RowOffset, type SwipedRow } from './rowTouch';

export const makeOffset = (): RowOffset => makeMutable(0);

/** Lets the row go to where it is to stand; `velocity` is that of the finger, in pixels a second. */
export const settleRow = ({ offset, setMoved }: SwipedRow, target: number, velocity = 0) => {
  'worklet';
  const spring = { duration: SETTLE_MS, dampingRatio: 1, velocity, overshootClamping: true };
  offset.set(
    withSpring(target, spring, (finished) => {
      if (finished && target === 0) scheduleOnRN(setMoved, false);
    }),
  );
};
