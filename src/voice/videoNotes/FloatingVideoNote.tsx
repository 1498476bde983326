/*
 * Shows the current video note in a draggable circle near the upper right corner, provided that no
 * `videoViewer` is set. The outer component reads the playback state and mounts the circle after a
 * short wait. The circle keeps its offset, scale and opacity in shared values, so a drag moves it
 * without a render. Presses and accessibility actions go to the player, which also gets the stop
 * when the circle is thrown away; the phase comes down from the store as a prop.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';

import { MediaPicture } from '@/media/MediaPicture';
import { cancelPress } from '@/platform/cancelPress';
import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { SPRING_BACK } from '@/ui/sheet/motion';
import { theme, useTheme } from '@/ui/theme';

import { ClipVideo, useHasBegun } from './ClipVideo';
import { NoteMark } from './NoteMark';
import type { NowPlaying } from '../playback/clip';
import { stopClip, toggleHeldClip } from '../playback/player';

/** A bubble may take the video in a moment: the next note's, or the same one on its way back. */
const APPEARS_MS = 120;
const SIZE = 112;
const BELOW_TOP = 128;

/** Over all screens: the video note that plays, as long as no bubble shows it. */
export function FloatingVideoNote() {
  // Null covers both reasons to stay hidden: another kind of clip or none at all, and a viewer
  // that has the video.
  const note = useAppSelector(({ audioPlayback: { nowPlaying, videoViewer } }) =>
    nowPlaying?.kind === 'videoNote' && videoViewer === null ? nowPlaying : null,
  );
  const isWanted = note !== null;
  const [isDue, setDue] = useState(false);
  // Hangs on a boolean, not on the note, so a new phase or a direct change to the next note
  // neither restarts the wait nor takes the circle away. A note that is wanted for only 80 ms
  // never shows it, as the cleanup clears the timer.
  useEffect(() => {
    if (!isWanted) return;
    const timer = setTimeout(() => setDue(true), APPEARS_MS);
    return () => {
      clearTimeout(timer);
      setDue(false);
    };
  }, [isWanted]);
  // The note is checked here as well, because `isDue` falls only in the cleanup, after a render in
  // which the note is already gone.
  return note && isDue && <FloatingCircle {...note} />;
}

/**
 * Each axis counts alone and the limit itself still stays: a drag of 50 by 50 springs back, one of
 * 61 along one axis leaves, and so does a short flick at 801 pixels a second.
 */
const FAR = 60;
const FAST = 800;

interface Way {
  translationX: number;
  translationY: number;
  /** In pixels a second. */
  velocityX: number;
  velocityY: number;
}

/** Whether a floating note that was dragged and let go leaves the screen. */
const isFlungAway = ({ translationX, translationY, velocityX, velocityY }: Way) => {
  'worklet';
  const isFar = Math.abs(translationX) > FAR || Math.abs(translationY) > FAR;
  return isFar || Math.abs(velocityX) > FAST || Math.abs(velocityY) > FAST;
};

/** Appears a little smaller than it is. */
const FIRST_SCALE = 0.7;

function FloatingCircle({ uri, posterUrl, phase }: NowPlaying) {
  const { top, right } = useSafeAreaInsets();
  const { color } = useTheme();
  // These belong to the circle, not to the note in it: when the next note follows, it appears
  // where the finger has the circle.
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const scale = useSharedValue(FIRST_SCALE);
  const opacity = useSharedValue(1);
  useEffect(() => scale.set(withSpring(1, SPRING_BACK)), [scale]);

  // A touch that moves less than 8 remains a press. Once the drag starts the press is cancelled,
  // or letting go would also toggle the clip.
  const drag = Gesture.Pan()
    .minDistance(8)
    .onStart(() => cancelPress())
    .onUpdate(({ translationX, translationY }) => {
      x.set(translationX);
      y.set(translationY);
    })
    .onEnd((way) => {
      if (isFlungAway(way)) {
        // Goes on at the finger's speed: 1000 pixels a second carry it 150 further in 0.15 s. A
        // slow drag beyond the limit hardly moves any more and just fades.
        x.set(withTiming(x.get() + way.velocityX * FLIGHT_S, { duration: FLIGHT_S * 1000 }));
        y.set(withTiming(y.get() + way.velocityY * FLIGHT_S, { duration: FLIGHT_S * 1000 }));
        const end = () => {
          'worklet';
          scheduleOnRN(stopClip);
        };
        // The clip stops only when the fade ends, so the circle isn't emptied in flight. The
        // callback runs on the UI thread, and the player has to be called on the React Native one.
        opacity.set(withTiming(0, { duration: FLIGHT_S * 1000 }, end));
        return;
      }
      x.set(withSpring(0, SPRING_BACK));
      y.set(withSpring(0, SPRING_BACK));
    });
  // The shifts stand before the scale, so the circle keeps up with the finger even while it is
  // still growing.
  const place = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateX: x.get() }, { translateY: y.get() }, { scale: scale.get() }],
  }));

  return (
    <GestureDetector gesture={drag} touchAction="none">
      <Animated.View
        style={[styles.place, { top: top + BELOW_TOP, right: right + theme.space.md }, place]}
      >
        <Pressable
          role="button"
          accessibilityLabel={
            phase === 'playing' ? 'Видеосообщение — пауза' : 'Видеосообщение — воспроизвести'
          }
          accessibilityActions={ACTIONS}
          onAccessibilityAction={({ nativeEvent: { actionName } }) =>
            actionName === 'escape' ? stopClip() : toggleHeldClip()
          }
          onPress={toggleHeldClip}
          style={[styles.circle, { backgroundColor: color.bubbleMine }]}
        >
          <Playing key={uri} posterUrl={posterUrl} phase={phase} />
          {/* After its end the next one follows at once. */}
          <NoteMark phase={phase === 'ended' ? 'playing' : phase} />
        </Pressable>
      </Animated.View>
    </GestureDetector>
  );
}

/**
 * Keyed by the file's address where it is used: another note mounts it anew, and what
 * `useHasBegun` holds for the last one isn't carried over.
 */
function Playing({ posterUrl, phase }: Pick<NowPlaying, 'posterUrl' | 'phase'>) {
  const hasBegun = useHasBegun(phase);
  return (
    <>
      <MediaPicture uri={posterUrl} surface="poster" style={styles.poster} />
      <ClipVideo phase={phase} hasBegun={hasBegun} />
    </>
  );
}

/**
 * In seconds, to be multiplied with a velocity; the animations take it times 1000.
 */
const FLIGHT_S = 0.15;
const ACTIONS = [{ name: 'activate' }, { name: 'escape' }];

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    zIndex: 900,
    borderRadius: theme.radius.full,
    boxShadow: '0 2px 8px rgba(0,0,0,0.3)',
  },
  circle: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  poster: { position: 'absolute', width: '100%', height: '100%' },
});
