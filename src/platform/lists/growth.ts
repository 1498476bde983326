import type { View } from 'react-native';
import { cubicBezier } from 'react-native-reanimated';

/** How a row of a list changes its size. */
export const GROWS = {
  transitionDuration: 260,
  transitionTimingFunction: cubicBezier(1 / 3, 1, 2 / 3, 1),
} as const;

/** Over the other, for what nobody sees or wants to see move. */
export const STILL = { transitionDuration: 0 };

export interface Growth {
  view: View;
  /** By how much it gets higher. */
  growth: number;
  /** How far down the screen its middle goes meanwhile. */
  way: number;
  /** By how much the rows below it get lower at the same time. */
  lossBelow: number;
}
