import { useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { cancelPress } from '@/platform/cancelPress';
import { theme } from '@/ui/theme';

import {
  isOnRing,
  RING_TOUCH_BAND,
  ringProgressAt,
  ringTimeSec,
  stepProgress,
} from './ringGeometry';
import { beginScrub, endScrub, getClipTime, seekHeldClip } from '../../playback/player';

/** At the very end the clip would be over. */
const END_GUARD_S = 0.05;

const seekTo = (progress: number) => {
  const { duration } = getClipTime();
  if (duration <= 0) return;
  const seconds = ringTimeSec(progress, duration);
  seekHeldClip(Math.max(0, Math.min(seconds, duration - END_GUARD_S)));
};

/** The clip rests under the finger, and goes on afterwards if it did before. */
const createScrub = () => {
  let wasPlaying: boolean | null = null;
  return {
    begin() {
      wasPlaying = beginScrub();
    },
    end() {
      if (wasPlaying !== null) endScrub(wasPlaying);
      wasPlaying = null;
    },
  };
};

/** A finger that taps or rests moves a little, too. A phone's list would scroll after 8. */
const DRAG_BEGINS = 4;

interface RingScrubberProps {
  progress: SharedValue<number>;
  size: number;
}

/** A finger that comes down on the ring and moves takes the clip along. All other touches go to what lies below. */
export function RingScrubber({ progress, size }: RingScrubberProps) {
  const [scrub] = useState(createScrub);
  useEffect(() => scrub.end, [scrub]);
  const held = useSharedValue(0);
  const touched = useSharedValue({ x: 0, y: 0 });
  const follow = (next: number) => {
    'worklet';
    held.set(next);
    progress.set(next);
    scheduleOnRN(seekTo, next);
  };
  const drag = Gesture.Pan()
    .manualActivation(true)
    .maxPointers(1)
    .onTouchesDown(({ allTouches: [{ x, y }] }, manager) => {
      touched.set({ x, y });
      if (!isOnRing(x, y, size)) manager.fail();
    })
    .onTouchesMove(({ allTouches: [{ x, y }] }, manager) => {
      const from = touched.get();
      if (Math.hypot(x - from.x, y - from.y) >= DRAG_BEGINS) manager.activate();
    })
    .onStart(({ x, y }) => {
      cancelPress();
      scheduleOnRN(scrub.begin);
      follow(ringProgressAt(x, y, size));
    })
    .onUpdate(({ x, y }) => follow(stepProgress(held.get(), ringProgressAt(x, y, size))))
    .onFinalize(() => scheduleOnRN(scrub.end));

  return (
    <>
      <GestureDetector gesture={drag} touchAction="none">
        <View style={StyleSheet.absoluteFill} />
      </GestureDetector>
      <View style={styles.middle} />
    </>
  );
}

const styles = StyleSheet.create({
  // Browsers scroll the list with a finger that comes down here.
  middle: {
    position: 'absolute',
    inset: RING_TOUCH_BAND,
    borderRadius: theme.radius.full,
    touchAction: 'pan-y',
  } as ViewStyle,
});
