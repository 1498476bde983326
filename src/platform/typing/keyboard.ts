import { Keyboard } from 'react-native';
import {
  KeyboardEvents,
  useKeyboardState,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';

/** From the window's bottom edge up, the navigation bar included; 0 while the keyboard is away. */
export const useKeyboardHeight = () =>
  useKeyboardState(({ isVisible, height }) => (isVisible ? height : 0));

/** From 0 (away) to 1 (open), as the keyboard moves. Redraws nothing. */
export const useKeyboardProgress = () => useReanimatedKeyboardAnimation().progress;

/** How far the keyboard has moved a `KeyboardArea`: 0 or less. Redraws nothing. */
export const useKeyboardShift = () => useReanimatedKeyboardAnimation().height;

/** Calls back each time the keyboard has come or gone and stands still. Returns how to stop that. */
export const onKeyboardSettled = (run: () => void) => {
  const listeners = [
    KeyboardEvents.addListener('keyboardDidShow', run),
    KeyboardEvents.addListener('keyboardDidHide', run),
  ];
  return () => listeners.forEach((listener) => listener.remove());
};

export const dismissKeyboard = () => Keyboard.dismiss();
