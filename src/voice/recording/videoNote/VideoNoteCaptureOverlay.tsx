/*
 * Covers the screen with the wallpaper, a scrim and a round camera picture, and puts the recording
 * controls or the review on top. The camera's phase decides whether the camera runs and, together
 * with a video note under review, whether the overlay is revealed. Takes supply the lock, the
 * review and the elapsed time, and get back what the user decides. While nothing is revealed, the
 * overlay stays mounted but lets touches through.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { css, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

import { config } from '@/lib/config';
import type { CameraHandle } from '@/platform/camera/camera.types';
import { CameraView } from '@/platform/camera/CameraView';
import { clipped } from '@/platform/clipped';
import { onHardwareBack } from '@/platform/hardwareBack';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { whenShown } from '@/platform/whenShown';
import { useWindowSize } from '@/platform/windowSize';
import { ChatWallpaper } from '@/ui/layout/ChatWallpaper';
import { CAPTURE_REVEAL_MS } from '@/ui/sheet/motion';
import { theme, useTheme } from '@/ui/theme';

import { type CaptureSession, useTakes } from '../captureSession';
import { CaptureControls } from './CaptureControls';
import { captureCircleSize } from './captureRules';
import { useCaptureFrameStats } from './useCaptureFrameStats';
import { useComposerShift } from './useComposerShift';
import { VideoNoteReview } from './VideoNoteReview';
import { VideoNoteProgressRing } from '../../videoNotes/ring/VideoNoteProgressRing';

/** What a wide and low screen leaves above and below the circle. */
const CONTROLS_HEIGHT = 64;

interface VideoNoteCaptureOverlayProps {
  capture: CaptureSession;
  onSent: () => void;
}

/** The camera in a circle, over a screen whose record button the finger still holds; then the review. */
export function VideoNoteCaptureOverlay({ capture, onSent }: VideoNoteCaptureOverlayProps) {
  const { takes, camera } = capture;
  const { color } = useTheme();
  // `take` is the camera view's key, so a new number mounts a fresh view instead of reusing the
  // last one.
  const { phase, take, facing, torch } = useSyncExternalStore(camera.subscribe, camera.get);
  const isLocked = useTakes(capture, (state) => state.isLocked);
  const review = useTakes(capture, (state) => state.review);
  // A voice take can be under review too; it must not open this one.
  const clip = review?.kind === 'videoNote' ? review : null;
  const isRecording = phase === 'recording';
  // "ending" counts as well, so the overlay doesn't fade out between the last frame and the
  // review.
  const isRevealed = isRecording || phase === 'ending' || clip !== null;

  const viewfinder = useRef<CameraHandle>(null);
  const { width, height } = useWindowSize();
  // The window's size serves until the overlay's own layout has been measured.
  const [room, setRoom] = useState({ width, height });
  // On a low screen the height decides: a room 360 high leaves at most 360 - 2 * 64 = 232.
  const size = Math.min(captureCircleSize(room.width), room.height - 2 * CONTROLS_HEIGHT);
  // The circle moves by half of this, to stay in the middle of what is left. With a shift of -300,
  // a room 600 high and a circle of 360, -150 is limited to -120, where the circle touches the
  // top.
  const shift = useComposerShift(capture);
  /** As far as there is room above it. */
  const aboveKeyboard = useAnimatedStyle(() => ({
    transform: [{ translateY: Math.max(shift.get() / 2, (size - room.height) / 2) }],
  }));

  // Returned, not called: `gone` runs as the cleanup, when the overlay unmounts.
  useEffect(() => camera.gone, [camera]);
  useCaptureFrameStats(isRecording);
  // Also a cleanup: the keyboard is dismissed when recording stops, not when it starts.
  useEffect(() => (isRecording ? dismissKeyboard : undefined), [isRecording]);
  const isReviewing = clip !== null;
  const holdsBack = isReviewing || isLocked;
  // The callback has to be memoised, since a new one makes the effect run again.
  useFocusEffect(
    useCallback(() => {
      // Back is left alone unless a take is locked or reviewed. Then it goes one step: a locked
      // take ends for review, and a reviewed one is staged in the chat.
      if (!holdsBack) return undefined;
      return onHardwareBack(() => (isReviewing ? takes.stageReview() : takes.end('review')));
    }, [takes, holdsBack, isReviewing]),
  );

  return (
    <View onLayout={whenShown(setRoom)} style={[styles.overlay, !isRevealed && styles.untouched]}>
      <Animated.View style={[StyleSheet.absoluteFill, fade.out, isRevealed && fade.in]}>
        <ChatWallpaper />
        <View style={[StyleSheet.absoluteFill, styles.scrim, { backgroundColor: color.scrim }]} />
      </Animated.View>
      <Animated.View style={[styles.centre, aboveKeyboard]}>
        <Animated.View
          style={[
            styles.circle,
            fade.small,
            isRevealed && fade.grown,
            { width: size, height: size },
          ]}
        >
          {/* Its last picture stays until the review has one. */}
          <CameraView
            key={take}
            ref={viewfinder}
            isActive={phase !== 'off'}
            facing={facing}
            mode="note"
            torch={torch && facing === 'back' && isRecording}
            onReady={() => viewfinder.current && camera.opened(viewfinder.current)}
            onError={camera.failed}
            style={StyleSheet.absoluteFill}
          />
          {isRecording && <RecordingRing capture={capture} />}
        </Animated.View>
      </Animated.View>
      <CaptureControls capture={capture} isRecording={isRecording} isLocked={isLocked} />
      {clip && (
        <VideoNoteReview
          key={clip.uri}
          capture={capture}
          clip={clip}
          size={size}
          onDiscard={takes.discardReview}
          onSend={(window) => {
            // The review is closed before the first await in there, so it is already gone when
            // `onSent` runs, while trimming may still go on.
            void takes.sendReview(window);
            onSent();
          }}
        />
      )}
    </View>
  );
}

/** Moves on with the clock: each frame in which it moved would cost the camera's picture some. */
function RecordingRing({ capture: { takes } }: { capture: CaptureSession }) {
  // The ring is mounted only while recording, so each take starts from 0. The value is the elapsed
  // share of the longest note: 15 s of a 60 s limit would give 0.25.
  const progress = useSharedValue(0);
  useEffect(
    () =>
      takes.subscribe(() => progress.set(takes.get().elapsedMs / config.maxVideoNoteDurationMs)),
    [takes, progress],
  );
  return <VideoNoteProgressRing progress={progress} />;
}

/**
 * The base styles `out` and `small` hold the transitions and stay applied; `in` and `grown` only
 * override the end values, so hiding is animated like showing.
 */
const fade = css.create({
  out: { opacity: 0, transitionProperty: ['opacity'], transitionDuration: CAPTURE_REVEAL_MS },
  in: { opacity: 1 },
  small: {
    opacity: 0,
    transform: [{ scale: 0.9 }],
    transitionProperty: ['opacity', 'transform'],
    transitionDuration: CAPTURE_REVEAL_MS,
  },
  grown: { opacity: 1, transform: [{ scale: 1 }] },
});

/**
 * `circle` hides its overflow, which cuts the camera's square picture round.
 */
const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, ...clipped },
  untouched: { pointerEvents: 'none' },
  scrim: { opacity: 0.4 },
  centre: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  circle: { borderRadius: theme.radius.full, overflow: 'hidden' },
});
