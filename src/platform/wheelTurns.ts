import type { View } from 'react-native';

export interface WheelTurn {
  /** Where the pointer is in the view. */
  x: number;
  y: number;
  /** How far the wheel, or two fingers on a trackpad, would move a list. */
  by: number;
}

/** For a view that moves by itself what it holds. Phones have no wheel. Returns how to stop. */
export const onWheelTurn = (_view: View | null, _listener: (turn: WheelTurn) => void) => () => {};
