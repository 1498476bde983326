import { useSharedValue } from 'react-native-reanimated';

/** The browser shrinks the page by itself. */
export const useKeyboardProgress = () => useSharedValue(0);

export const useKeyboardShift = () => useSharedValue(0);
