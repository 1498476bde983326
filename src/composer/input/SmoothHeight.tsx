import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { whenShown } from '@/platform/whenShown';

const GROW_MS = 120;

/** Follows the height of what it holds within a few frames; the last line shows at once. */
export function SmoothHeight({ children }: { children: ReactNode }) {
  /** 0 until the content has been measured: until then it is as high as it likes. */
  const height = useSharedValue(0);
  const follow = whenShown((layout) => {
    height.set(height.get() ? withTiming(layout.height, { duration: GROW_MS }) : layout.height);
  });
  const box = useAnimatedStyle(() => (height.get() ? { height: height.get() } : {}));
  const content = useAnimatedStyle(() => ({ position: height.get() ? 'absolute' : 'relative' }));
  return (
    <Animated.View style={[styles.box, box]}>
      <Animated.View style={[styles.content, content]}>
        <View onLayout={follow}>{children}</View>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: { flex: 1, minWidth: 0 },
  content: { left: 0, right: 0, bottom: 0 },
});
