import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';

/** From 0 (away) to 1 (open), as the keyboard moves. Redraws nothing. */
export const useKeyboardProgress = () => useReanimatedKeyboardAnimation().progress;

/** How far the keyboard has moved a `KeyboardArea`: 0 or less. Redraws nothing. */
export const useKeyboardShift = () => useReanimatedKeyboardAnimation().height;
