import { Keyboard } from 'react-native';

/** The browser shrinks the page by itself. */
export const useKeyboardHeight = () => 0;

export const dismissKeyboard = () => Keyboard.dismiss();
