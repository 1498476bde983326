import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { whenShown } from '@/platform/whenShown';

const TIMING = { duration: 180 };

export interface FoldingProps {
  open: boolean;
  children: ReactNode;
}

/** Content beside a list that comes, goes and grows without a jolt to what the list shows. */
export function Folding({ open, children }: FoldingProps) {
  /** Null while content that is there from the start hasn't been measured. */
  const height = useSharedValue(open ? null : 0);
  const [fullHeight, setFullHeight] = useState(0);
  const [isFolded, setFolded] = useState(!open);
  if (open && isFolded) setFolded(false);

  useEffect(() => {
    if (isFolded) return;
    if (height.get() === null) {
      if (!fullHeight) return;
      height.set(fullHeight);
    }
    height.set(
      withTiming(open ? fullHeight : 0, TIMING, (finished) => {
        if (finished && !open) scheduleOnRN(setFolded, true);
      }),
    );
  }, [height, fullHeight, open, isFolded]);

  const style = useAnimatedStyle(() => (height.get() === null ? {} : { height: height.get() }));
  if (isFolded) return null;
  return (
    <Animated.View pointerEvents={open ? 'auto' : 'none'} style={[styles.window, style]}>
      <View
        onLayout={whenShown(({ height: measured }) => setFullHeight(measured))}
        style={styles.content}
      >
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  // Keeps its own height, however little of it shows.
  content: { flexShrink: 0 },
});
