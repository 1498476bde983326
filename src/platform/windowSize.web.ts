/*
 * Reads sizes straight from React Native and keeps none here, so no view has to report its layout
 * and any change of the dimensions calls back.
 */
import { Dimensions, useWindowDimensions } from 'react-native';

import type { Size } from '@/lib/geometry';

/** The browser tells by itself. */
export const noteWindowSize = undefined;

export const windowSize = (): Size => Dimensions.get('window');

export const useWindowSize = (): Size => useWindowDimensions();

export const screenSize = (): Size => Dimensions.get('screen');

export const onResize = (run: () => void) => {
  const subscription = Dimensions.addEventListener('change', run);
  return () => subscription.remove();
};
