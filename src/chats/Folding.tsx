/*
 * Animates the height of its children between zero and their measured height, and unmounts them
 * once closed. Opening clears isFolded, the mounted content reports its height through onLayout,
 * and the effect animates towards it. Closing animates to zero, after which the callback folds
 * again.
 */
import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

const TIMING = { duration: 180 };

export interface FoldingProps {
  open: boolean;
  children: ReactNode;
}

/** Content above a list that comes, goes and grows without a jolt to what is below it. */
export function Folding({ open, children }: FoldingProps) {
  const height = useSharedValue(0);
  const [fullHeight, setFullHeight] = useState(0);
  const [isFolded, setFolded] = useState(true);
  // Set while rendering, so the children mount without waiting for an effect. The isFolded check
  // keeps this from looping.
  if (open && isFolded) setFolded(false);

  useEffect(() => {
    if (isFolded) return;
    height.set(
      withTiming(open ? fullHeight : 0, TIMING, (finished) => {
        // Reopening midway cancels the animation, finished is then false and the content stays.
        // The callback runs on the UI thread, so React state is reached through scheduleOnRN.
        if (finished && !open) scheduleOnRN(setFolded, true);
      }),
    );
  }, [height, fullHeight, open, isFolded]);

  const style = useAnimatedStyle(() => ({ height: height.get() }));
  if (isFolded) return null;
  return (
    <Animated.View pointerEvents={open ? 'auto' : 'none'} style={[styles.window, style]}>
      <View
        onLayout={({ nativeEvent }) => setFullHeight(nativeEvent.layout.height)}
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
