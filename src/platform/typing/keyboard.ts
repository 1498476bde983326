import { Keyboard, TextInput, type View } from 'react-native';
import {
  KeyboardController,
  KeyboardEvents,
  useKeyboardState,
} from 'react-native-keyboard-controller';

const CLOSES_MS = 500;
const LAYOUT_COMES_MS = 100;

/** From the window's bottom edge up, the navigation bar included; 0 while the keyboard is away. */
export const useKeyboardHeight = () =>
  useKeyboardState(({ isVisible, height }) => (isVisible ? height : 0));

/** Calls back each time the keyboard has come or gone and stands still. Returns how to stop that. */
export const onKeyboardSettled = (run: () => void) => {
  const listeners = [
    KeyboardEvents.addListener('keyboardDidShow', run),
    KeyboardEvents.addListener('keyboardDidHide', run),
  ];
  return () => listeners.forEach((listener) => listener.remove());
};

/** Calls back when the keyboard has gone, also by the system's back key, which leaves the focus in its field. */
export const onKeyboardGone = (run: () => void) => {
  const listener = KeyboardEvents.addListener('keyboardDidHide', run);
  return () => listener.remove();
};

/** Calls back each time the keyboard has come. Returns how to stop that. */
export const onKeyboardShown = (run: () => void) => {
  const listener = KeyboardEvents.addListener('keyboardDidShow', run);
  return () => listener.remove();
};

export const isKeyboardOpen = () => KeyboardController.isVisible();

export const dismissKeyboard = () => Keyboard.dismiss();

/** For what gets covered: a field that is only hidden would keep the keyboard. */
export const dismissKeyboardWithin = (view: View | null) => {
  const field = TextInput.State.currentlyFocusedInput();
  const node = view as unknown as Node | null;
  if (field && node?.contains(field as unknown as Node)) dismissKeyboard();
};

/** Tells whether there was one. */
export const putKeyboardAway = () => {
  const isOpen = KeyboardController.isVisible();
  if (isOpen) dismissKeyboard();
  return isOpen;
};

/** Settles once the screen has taken the keyboard's room. Nothing when there is no keyboard. */
export const closeKeyboard = (): Promise<void> | undefined => {
  if (!KeyboardController.isVisible()) return undefined;
  const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));
  return Promise.race([KeyboardController.dismiss(), pause(CLOSES_MS)]).then(() =>
    pause(LAYOUT_COMES_MS),
  );
};
