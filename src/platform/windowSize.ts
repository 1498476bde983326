import { useSyncExternalStore } from 'react';
import { Dimensions, type LayoutChangeEvent } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';

import type { Size } from '@/lib/geometry';

// React Native leaves the system bars out of the window up to Android 14, while the app is drawn behind them, too.
let size: Size = initialWindowMetrics?.frame ?? Dimensions.get('window');
const listeners = new Set<() => void>();

/** For the view that fills the window. */
export const noteWindowSize = ({ nativeEvent }: LayoutChangeEvent) => {
  const { width, height } = nativeEvent.layout;
  if (width === size.width && height === size.height) return;
  size = { width, height };
  listeners.forEach((listener) => listener());
};

export const windowSize = () => size;

/** Of the whole display, whatever part of it the app has. */
export const screenSize = (): Size => Dimensions.get('screen');

/** Calls back when the window or the screen has another size. Returns how to stop that. */
export const onResize = (run: () => void) => {
  listeners.add(run);
  const ofScreen = Dimensions.addEventListener('change', run);
  return () => {
    listeners.delete(run);
    ofScreen.remove();
  };
};

export const useWindowSize = () => useSyncExternalStore(onResize, windowSize);
