import Animated from 'react-native-reanimated';

import type { SlidingViewProps } from './SlidingView.types';

/** A row that a finger moves sideways. */
export const SlidingView = ({ offset, style, children }: SlidingViewProps) => (
  <Animated.View style={[style, offset && { transform: [{ translateX: offset }] }]}>
    {children}
  </Animated.View>
);
