import { Keyboard } from 'react-native';
import { useKeyboardState } from 'react-native-keyboard-controller';

/** From the window's bottom edge up, the navigation bar included; 0 while the keyboard is away. */
export const useKeyboardHeight = () =>
  useKeyboardState(({ isVisible, height }) => (isVisible ? height : 0));

export const dismissKeyboard = () => Keyboard.dismiss();
