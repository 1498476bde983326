import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useKeyboardProgress } from '@/platform/typing/keyboardMotion';

import { composerBottomPad } from './metrics';

/** Keeps clear of the system's bar while the keyboard doesn't cover it. */
export function KeyboardGap() {
  const { bottom } = useSafeAreaInsets();
  const progress = useKeyboardProgress();
  const gap = useAnimatedStyle(() => ({ height: composerBottomPad(0, bottom, progress.get()) }));
  return <Animated.View style={gap} />;
}
