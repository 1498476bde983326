import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Phones turn what can be turned with a finger. */
export const useSteppingInput = (
  _view: RefObject<View | null>,
  _stepLength: number,
  _onStep: (steps: number) => void,
) => {};
