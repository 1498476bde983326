/*
 * Lets a finger look through a take and cut it at both ends. The range lives in two shared values,
 * as shares from 0 to 1, which the handles write and the covers, the handles and the caller's
 * range methods read. Gestures run on the UI thread and hand their reports to the callbacks on the
 * JS thread. Pixels become shares through the measured width, so nothing moves before the layout
 * is known.
 */
import { type ReactNode, useState } from 'react';
import { type ColorValue, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { whenShown } from '@/platform/whenShown';
import { type ThemeColorName, useTheme } from '@/ui/theme';

import { dragHandle, giveWay, HANDLE_HALF, minWindow } from './trimHandles';
import type { TrimWindow } from './trimming';

/** What is to be left of a take. */
export const useTrimRange = (durationMs: number) => {
  /** As shares of the take. */
  const start = useSharedValue(0);
  const end = useSharedValue(1);
  return {
    start,
    end,
    // With 10000 ms and a range from 0.25 to 0.8 this gives 2.5 and 8. An untouched end gives
    // Infinity, so the tail of the file isn't lost.
    inSeconds() {
      // The file may be a little longer than the take.
      const last = end.get() < 1 ? (end.get() * durationMs) / 1000 : Infinity;
      return { start: (start.get() * durationMs) / 1000, end: last };
    },
    /** Null stands for the whole take. */
    window(): TrimWindow | null {
      // Both ends must be untouched; one moved handle is enough for a window.
      if (start.get() <= 0 && end.get() >= 1) return null;
      return { startMs: start.get() * durationMs, endMs: end.get() * durationMs };
    },
  };
};

/** What a finger is on. */
type Held = 'track' | 'handle';

interface TrimTrackProps {
  range: ReturnType<typeof useTrimRange>;
  durationMs: number;
  /** How far the handles can be touched above and below the track. */
  overhang?: number;
  /** Lies over what is cut off. */
  cover: { backgroundColor: ColorValue; opacity: number };
  grip: ThemeColorName;
  onHold?: (held: Held) => void;
  /** To a share of the take, which stays inside the range. */
  onMove: (place: number) => void;
  onLetGo: (held: Held) => void;
  /** What the take looks or sounds like; fills the track. */
  children: ReactNode;
}

/** Shows a whole take: a finger looks through it, and two handles cut it. */
export function TrimTrack(props: TrimTrackProps) {
  const { range, durationMs, cover, grip, onHold, onMove, onLetGo, children } = props;
  const { start, end } = range;
  const [width, setWidth] = useState(0);

  // `onHold` is optional, so the gestures call this instead.
  const hold = (held: Held) => onHold?.(held);
  const touchAt = (x: number) => {
    // Kept inside the range: on a track 200 wide with the end at 0.8, a touch at 190 gives 0.8,
    // not 0.95. A width of 0 would mean dividing by zero.
    if (width) onMove(Math.max(start.get(), Math.min(x / width, end.get())));
  };
  // Without a minimal distance a plain touch already counts. The hold is reported before the first
  // move, and `onFinalize` also runs for a cancelled gesture, so a hold doesn't stay open.
  const touch = Gesture.Pan()
    .minDistance(0)
    .onBegin(({ x }) => {
      scheduleOnRN(hold, 'track');
      scheduleOnRN(touchAt, x);
    })
    .onUpdate(({ x }) => scheduleOnRN(touchAt, x))
    .onFinalize(() => scheduleOnRN(onLetGo, 'track'));
  // The covers grow inwards from both sides: a start at 0.25 covers the left quarter.
  const before = useAnimatedStyle(() => ({ width: `${start.get() * 100}%` }));
  const after = useAnimatedStyle(() => ({ width: `${(1 - end.get()) * 100}%` }));
  const handle = {
    width,
    grip,
    least: minWindow(durationMs),
    overhang: props.overhang ?? 0,
    onHold: hold,
    onMove,
    onLetGo,
  };

  // The order matters: the covers let touches through to the content, and the handles lie on top,
  // so they get a touch before the track does.
  return (
    <View style={styles.track} onLayout={whenShown((layout) => setWidth(layout.width))}>
      <GestureDetector gesture={touch} touchAction="none">
        <View style={styles.content}>{children}</View>
      </GestureDetector>
      <Animated.View style={[styles.cover, styles.left, cover, before]} />
      <Animated.View style={[styles.cover, styles.right, cover, after]} />
      <Handle {...handle} edge="start" place={start} other={end} label="Начало отрезка" />
      <Handle {...handle} edge="end" place={end} other={start} label="Конец отрезка" />
    </View>
  );
}

interface HandleProps {
  edge: 'start' | 'end';
  /** Its own, and that of the other one, as shares of the track. */
  place: SharedValue<number>;
  other: SharedValue<number>;
  label: string;
  /** Of the track. */
  width: number;
  grip: ThemeColorName;
  least: number;
  overhang: number;
  onHold: (held: Held) => void;
  onMove: (place: number) => void;
  onLetGo: (held: Held) => void;
}

function Handle(props: HandleProps) {
  const { edge, place, other, label, width, grip, least, overhang, onHold, onMove, onLetGo } =
    props;
  const { color } = useTheme();
  // Where the handle stood when the drag began. `translationX` counts from that moment, so adding
  // it to the current place would count the same way again with each update.
  const from = useSharedValue(0);
  const drag = Gesture.Pan()
    .minDistance(0)
    .onBegin(() => {
      from.set(place.get());
      scheduleOnRN(onHold, 'handle');
    })
    .onUpdate(({ translationX }) => {
      if (!width) return;
      // The other handle's place and the least window go in as well, since they limit how far this
      // one may go.
      place.set(dragHandle(edge, from.get(), translationX / width, other.get(), least));
      scheduleOnRN(onMove, place.get());
    })
    .onFinalize(() => scheduleOnRN(onLetGo, 'handle'));
  // The distance between the handles goes in as pixels, because room for fingers doesn't depend on
  // the take's length.
  const aside = useDerivedValue(() => giveWay(edge, Math.abs(other.get() - place.get()) * width));
  // Half a handle is taken off so that its middle, not its left side, stands at the cut.
  const position = useAnimatedStyle(() => ({
    transform: [{ translateX: place.get() * width - HANDLE_HALF + aside.get() }],
  }));
  // Takes the shift back for the grip alone: the touch area gives way, while the visible grip
  // stays at the cut.
  const gripPosition = useAnimatedStyle(() => ({ transform: [{ translateX: -aside.get() }] }));
  // The negative top and bottom stretch the touch area beyond the track, and the grip's equal
  // margin brings it back to the track's height.
  return (
    <GestureDetector gesture={drag} touchAction="none">
      <Animated.View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={label}
        style={[styles.handle, { top: -overhang, bottom: -overhang }, position]}
      >
        <Animated.View
          style={[
            styles.grip,
            { backgroundColor: color[grip], marginVertical: overhang },
            gripPosition,
          ]}
        />
      </Animated.View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  track: { flex: 1 },
  content: { flex: 1 },
  cover: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    pointerEvents: 'none',
  },
  left: { left: 0 },
  right: { right: 0 },
  handle: { position: 'absolute', left: 0, width: 2 * HANDLE_HALF, alignItems: 'center' },
  grip: {
    flex: 1,
    width: 4,
    borderRadius: 2,
    pointerEvents: 'none',
    boxShadow: '0 0 3px rgba(0,0,0,0.45)',
  },
});
