/*
 * Draws the controls over the camera while a video note is recorded: camera and delete buttons on
 * one side, a clock in the middle, and on the other side either a picture of the held button or
 * the pause and send buttons. The session's camera store supplies facing and torch, its takes
 * supply the elapsed time, and its shared values carry the finger's movement straight into
 * animated styles. Buttons act on the camera or end the take. When recording stops, everything
 * fades out with the last values it showed.
 */
import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { css, useAnimatedStyle } from 'react-native-reanimated';

import { RECORD_BUTTON_ORIGIN, RECORD_BUTTON_SIZE, SEND_GLYPH_NUDGE } from '@/composer/metrics';
import { AccentButton, Icon } from '@/ui/controls';
import { CAPTURE_REVEAL_MS } from '@/ui/sheet/motion';
import { Text, useTextScaleFactor } from '@/ui/text';
import { theme, type ThemeTokens, useThemedStyles } from '@/ui/theme';

import { BLINKING } from '../blinking';
import { type CaptureSession, useTakes } from '../captureSession';
import { cancelProgress, lockProgress } from '../holdGesture';
import { LockHint, PauseButton } from '../lockPills';
import { CaptureRow } from './CaptureRow';
import { formatCaptureElapsed } from './captureRules';
import { RoundButton } from './RoundButton';

interface CaptureControlsProps {
  capture: CaptureSession;
  /**
   * Comes from the camera's phase, so it turns false as soon as that leaves "recording", whatever
   * the takes still say.
   */
  isRecording: boolean;
  isLocked: boolean;
}

/** What fades away stays as it was. */
const useWhile = <Value,>(isOn: boolean, value: Value) => {
  // Setting state during render makes React render again at once, and the comparison keeps that
  // from looping. If the value was 4200 while on and drops to 0 once off, 4200 is still returned.
  // A function would not do as the value, since the setter would call it.
  const [last, setLast] = useState(value);
  if (isOn && value !== last) setLast(value);
  return isOn ? value : last;
};

/** What can be done with a video note while it is recorded, and how long it is. */
export function CaptureControls({ capture, isRecording, ...props }: CaptureControlsProps) {
  const { takes, camera } = capture;
  // The takes clear the lock when a take is over; without the kept value, the locked buttons would
  // turn into the held one in mid-fade.
  const isLocked = useWhile(isRecording, props.isLocked);
  const { facing, torch } = useSyncExternalStore(camera.subscribe, camera.get);
  return (
    <Animated.View style={[StyleSheet.absoluteFill, fade.out, isRecording ? fade.in : untouched]}>
      <CaptureRow capture={capture}>
        <View style={column}>
          {facing === 'back' && (
            <RoundButton
              icon="zap"
              label={torch ? 'Выключить вспышку' : 'Включить вспышку'}
              color={torch ? 'accent' : 'onMedia'}
              onPress={camera.toggleTorch}
            />
          )}
          <RoundButton
            icon="refresh-cw"
            label={facing === 'back' ? 'Фронтальная камера' : 'Задняя камера'}
            onPress={camera.toggleFacing}
          />
          <RoundButton
            icon="trash-2"
            label="Отменить запись"
            color="danger"
            onPress={() => takes.end('discard')}
          />
        </View>
        <Clock capture={capture} isRecording={isRecording} isLocked={isLocked} />
        {isLocked ? <LockedButtons capture={capture} /> : <HeldButton capture={capture} />}
      </CaptureRow>
    </Animated.View>
  );
}

function Clock({ capture, isRecording, isLocked }: CaptureControlsProps) {
  const styles = useThemedStyles(createStyles);
  const { holdSlide } = capture;
  // The hint's size is divided by this: at a factor of 1.5, it is given two thirds of the caption
  // size.
  const factor = useTextScaleFactor();
  const wayOut = useAnimatedStyle(() => {
    // The hint grows clearer and larger as the slide nears cancelling: a progress of 0.5 gives an
    // opacity of 0.8 and a scale of 1.075.
    const progress = cancelProgress(holdSlide.get());
    return { opacity: 0.6 + 0.4 * progress, transform: [{ scale: 1 + 0.15 * progress }] };
  });
  return (
    <View style={styles.clock}>
      <Animated.View style={[styles.dot, BLINKING]} />
      <Elapsed capture={capture} isRecording={isRecording} />
      {!isLocked && (
        <Animated.View style={wayOut}>
          {/* With larger letters it would push the button from under the finger. */}
          <Text
            size={theme.font.size.caption / factor}
            maxFontSizeMultiplier={1}
            numberOfLines={1}
            color="onMediaMuted"
          >
            ‹ Влево — отмена
          </Text>
        </Animated.View>
      )}
    </View>
  );
}

/** On its own, since it is drawn ten times a second. */
function Elapsed({ capture, isRecording }: Pick<CaptureControlsProps, 'capture' | 'isRecording'>) {
  // The takes set the time back to 0 at the end, so the last figure is kept for the fade.
  const elapsedMs = useWhile(
    isRecording,
    useTakes(capture, (state) => state.elapsedMs),
  );
  return (
    <Text variant="preview" weight="semibold" color="onMedia" style={digits}>
      {formatCaptureElapsed(elapsedMs)}
    </Text>
  );
}

/** Lies over the composer's button, which the finger moves, and moves with it. */
function HeldButton({ capture: { holdSlide, lockRise } }: { capture: CaptureSession }) {
  const styles = useThemedStyles(createStyles);
  // Both values grow as the finger goes left and up, while screen coordinates shrink that way,
  // hence the minus signs: a slide of 30 and a rise of 10 move the button by -30 and -10.
  const place = useAnimatedStyle(() => ({
    transform: [{ translateX: -holdSlide.get() }, { translateY: -lockRise.get() }],
  }));
  // Brightens towards the lock and vanishes towards cancelling: with a lock progress of 0.5 and a
  // cancel progress of 0.2, the opacity is 0.75 * 0.8 = 0.6.
  const lock = useAnimatedStyle(() => ({
    opacity: (0.5 + 0.5 * lockProgress(lockRise.get())) * (1 - cancelProgress(holdSlide.get())),
  }));
  // The two icons lie on top of each other and their opacities add up to 1: at a cancel progress
  // of 0.3, the camera has 0.7 and the bin 0.3.
  const recording = useAnimatedStyle(() => ({ opacity: 1 - cancelProgress(holdSlide.get()) }));
  const cancelling = useAnimatedStyle(() => ({ opacity: cancelProgress(holdSlide.get()) }));
  return (
    <View style={untouched}>
      <LockHint style={lock} />
      <Animated.View style={place}>
        <Animated.View style={[styles.main, motion.swinging]}>
          <Animated.View style={recording}>
            <Icon name="camera" size={24} color="onAccent" />
          </Animated.View>
          <Animated.View style={[styles.over, cancelling]}>
            <Icon name="trash-2" size={24} color="onAccent" />
          </Animated.View>
        </Animated.View>
      </Animated.View>
    </View>
  );
}

/**
 * Both buttons end the take through the same call. Its argument becomes the flags that later
 * decide where the finished clip goes.
 */
function LockedButtons({ capture: { takes } }: { capture: CaptureSession }) {
  return (
    <View>
      <PauseButton onPress={() => takes.end('review')} />
      <Animated.View style={motion.swinging}>
        <AccentButton label="Отправить" onPress={() => takes.end('send')}>
          <Icon name="send" size={22} color="onAccent" style={SEND_GLYPH_NUDGE} />
        </AccentButton>
      </Animated.View>
    </View>
  );
}

/**
 * `out` is applied throughout and carries the transition, while `in` only overrides the opacity,
 * so the controls fade both ways.
 */
const fade = css.create({
  out: { opacity: 0, transitionProperty: ['opacity'], transitionDuration: CAPTURE_REVEAL_MS },
  in: { opacity: 1 },
});

/**
 * Alternating, it takes 650 ms to grow and another 650 ms to shrink, so the loop has no jump.
 */
const motion = css.create({
  swinging: {
    transformOrigin: RECORD_BUTTON_ORIGIN,
    animationName: { from: { transform: [{ scale: 1.28 }] }, to: { transform: [{ scale: 1.38 }] } },
    animationDuration: 650,
    animationIterationCount: 'infinite',
    animationDirection: 'alternate',
  },
});

/**
 * Lets touches through to what lies below: for the held button, which is only a picture, and for
 * all the controls while they fade.
 */
const untouched = { pointerEvents: 'none' } as const;
const column = { gap: theme.space.sm } as const;
/**
 * Digits of equal width keep the clock from changing its width as it counts.
 */
const digits = { fontVariant: ['tabular-nums' as const] };

/**
 * The clock is the part of the row that shrinks when space is short. `main` has the size of the
 * composer's record button, which it has to cover.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    clock: {
      flexShrink: 1,
      minHeight: RECORD_BUTTON_SIZE,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingHorizontal: space.lg,
      borderRadius: radius.pill,
      backgroundColor: color.scrimControl,
      boxShadow: `0 0 0 1px ${color.onAccentSoft}`,
      pointerEvents: 'none',
    },
    dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: color.danger },
    main: {
      width: RECORD_BUTTON_SIZE,
      height: RECORD_BUTTON_SIZE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      backgroundColor: color.accent,
    },
    over: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
    },
  });
