import Animated from 'react-native-reanimated';

/** A view that goes smoothly to a new height or opacity, as its `transition…` styles say. */
export const TransitionView = Animated.View;
