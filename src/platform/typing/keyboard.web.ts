import { Keyboard } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';

/** The browser shrinks the page by itself. */
export const useKeyboardHeight = () => 0;

export const useKeyboardProgress = () => useSharedValue(0);

export const useKeyboardShift = () => useSharedValue(0);

export const onKeyboardSettled = (_run: () => void) => () => {};

export const onKeyboardGone = (_run: () => void) => () => {};

export const dismissKeyboard = () => Keyboard.dismiss();

export const putKeyboardAway = () => {
  const isOpen = !!document.activeElement?.matches('input, textarea');
  if (isOpen) dismissKeyboard();
  return isOpen;
};

/** It goes by itself when something else is tapped. */
export const closeKeyboard = (): Promise<void> | undefined => undefined;
