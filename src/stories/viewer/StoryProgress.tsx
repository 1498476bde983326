/*
 * Draws the bars that show how far the author's stories have come. Bars other than the current one
 * are simply full or empty, as barFill says; the current one is a Progress, which follows the run
 * in the story controls. At each change of the run it jumps to the share already played and,
 * unless paused, starts one linear animation for the time left, so React need not render while the
 * bar moves.
 */
import { useLayoutEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { theme } from '@/ui/theme';

import { barFill } from './frames';
import { useStoryControls } from './pauses';

interface StoryProgressProps {
  /**
   * With 0 there is still one track.
   */
  count: number;
  index: number;
  /** The story in view. */
  id: number | undefined;
}

/** One bar for each of the author's stories. */
export const StoryProgress = ({ count, index, id }: StoryProgressProps) => (
  <View aria-hidden style={styles.bars}>
    {Array.from({ length: Math.max(1, count) }, (_, bar) => (
      <View key={bar} style={styles.track}>
        {bar === index && id !== undefined ? (
          <Progress key={id} id={id} />
        ) : (
          barFill(bar, index, 0) === 1 && <View style={styles.fill} />
        )}
      </View>
    ))}
  </View>
);

function Progress({ id }: { id: number }) {
  const { subscribe, getRun, share, leftMs } = useStoryControls();
  // React compares snapshots by identity, so getRun must return the same object until the run
  // changes.
  const run = useSyncExternalStore(subscribe, getRun);
  const progress = useSharedValue(0);

  useLayoutEffect(() => {
    // Its predecessor's.
    if (run.id !== id) return;
    // Setting a plain value also stops a running animation, which freezes the bar on a pause.
    // Halfway through 6 seconds it is set to 0.5, and resuming animates the rest in 3000 ms.
    progress.set(share());
    if (run.isPaused) return;
    progress.set(
      withTiming(1, {
        duration: leftMs(),
        easing: Easing.linear,
        // It tells the time, which passes for everybody.
        reduceMotion: ReduceMotion.Never,
      }),
    );
  }, [id, run, progress, share, leftMs]);

  // The fill has the full width and slides in from the left: at 0.25 it is shifted by -75%, and
  // the track hides what sticks out.
  const shown = useAnimatedStyle(() => ({
    transform: [{ translateX: `${100 * (progress.get() - 1)}%` }],
  }));
  return <Animated.View style={[styles.fill, shown]} />;
}

const styles = StyleSheet.create({
  bars: { flexDirection: 'row', gap: 3 },
  track: {
    flex: 1,
    height: 2.5,
    borderRadius: theme.radius.full,
    overflow: 'hidden',
    backgroundColor: theme.color.onMediaTrack,
  },
  fill: { flex: 1, borderRadius: theme.radius.full, backgroundColor: theme.color.onMedia },
});
