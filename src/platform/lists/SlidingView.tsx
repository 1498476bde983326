import Animated, { type SharedValue } from 'react-native-reanimated';

import type { SlidingViewProps } from './SlidingView.types';

/** What a finger moves sideways with a row. */
export const SlidingView = ({ offset, style, children }: SlidingViewProps) => (
  <Animated.View
    style={[style, offset && { transform: [{ translateX: offset as SharedValue<number> }] }]}
  >
    {children}
  </Animated.View>
);
