import { Keyboard, type View } from 'react-native';

/** The browser shrinks the page by itself. */
export const useKeyboardHeight = () => 0;

export const onKeyboardSettled = (_run: () => void) => () => {};

export const onKeyboardGone = (_run: () => void) => () => {};

/** Calls back each time a text field has got the focus. Returns how to stop that. */
export const onKeyboardShown = (run: () => void) => {
  const look = () => void (isKeyboardOpen() && run());
  document.addEventListener('focusin', look);
  return () => document.removeEventListener('focusin', look);
};

export const isKeyboardOpen = () => !!document.activeElement?.matches('input, textarea');

export const dismissKeyboard = () => Keyboard.dismiss();

/** A field that is hidden loses the focus by itself. */
export const dismissKeyboardWithin = (_view: View | null) => {};

export const putKeyboardAway = () => {
  const isOpen = isKeyboardOpen();
  if (isOpen) dismissKeyboard();
  return isOpen;
};

/** It goes by itself when something else is tapped. */
export const closeKeyboard = (): Promise<void> | undefined => undefined;
