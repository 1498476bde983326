/*
 * Draws the record button and joins its hold gesture, its animations and its accessibility
 * actions. The gesture and the parent share `offset` and `lockOffset`, from which the drawn part
 * and the lock hint take their place and opacity without a render. The view that takes the touches
 * stays still, and only the layer inside it moves and grows. A locked recording turns the button
 * into a send button and, for voice, shows a pause button in place of the hint.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import { RECORD_BUTTON_ORIGIN, RECORD_BUTTON_SIZE, SEND_GLYPH_NUDGE } from '@/composer/metrics';
import { actionProps } from '@/platform/actionProps';
import { FrostedSurface, Icon } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { cancelProgress, LOCK_TRIGGER, lockProgress } from './holdGesture';
import { LockHint, PauseButton } from './lockPills';
import type { CaptureMode } from './takes';
import { type HoldGestureProps, useHoldGesture } from './useHoldGesture';

/**
 * One way only: a full swing out and back takes 1300 ms.
 */
const SWING_MS = 650;

/**
 * `lockTrigger` is left out of the gesture's props and declared again as optional, since the
 * button has a default for it.
 */
interface VoiceMicButtonProps extends Omit<HoldGestureProps, 'lockTrigger'> {
  mode: CaptureMode;
  recording: boolean;
  lockTrigger?: number;
  /** Of a locked take, for review. */
  onStop: () => void;
  /**
   * For assistive technology, which can't hold the button: runs on activation unless the take is
   * locked.
   */
  onA11yActivate: () => void;
}

/** Records while it is held. Its gestures know nothing of microphones and chats. */
export function VoiceMicButton({ lockTrigger = LOCK_TRIGGER, ...props }: VoiceMicButtonProps) {
  const { mode, recording, offset, lockOffset, locked } = props;
  const { onStop, onSendNow, onModeToggle, onA11yActivate } = props;
  const styles = useThemedStyles(createStyles);
  // The gesture gets the same `lockTrigger` as the hint below, so the hint is at its brightest
  // just where the lock catches.
  const gesture = useHoldGesture({ ...props, lockTrigger });
  const icon = mode === 'video' ? 'camera' : 'mic';
  const pulse = useSharedValue(1);
  const hint = useSharedValue(0);

  /** Over a video note lie controls of its own. */
  const isHeard = recording && mode === 'voice';
  // The button jumps to 1.38 in 100 ms, then swings between 1.38 and 1.5 without end. Setting a
  // new animation replaces the endless one, which is how the swing stops when the voice recording
  // does.
  useEffect(() => {
    const swing = withRepeat(withTiming(1.5, { duration: SWING_MS }), -1, true);
    pulse.set(
      isHeard
        ? withSequence(withTiming(1.38, { duration: 100 }), swing)
        : withTiming(1, { duration: 200 }),
    );
    hint.set(withTiming(isHeard ? 1 : 0, { duration: 150 }));
  }, [isHeard, pulse, hint]);

  // Both offsets grow away from the resting place, to the left and upwards, hence the minus signs:
  // an `offset` of 30 draws the button 30 to the left.
  const place = useAnimatedStyle(() => ({
    transform: [
      { translateX: -offset.get() },
      { translateY: -lockOffset.get() },
      { scale: pulse.get() },
    ],
  }));
  // The hint brightens towards the lock and fades towards cancelling. At full `hint`, a lock
  // progress of 0.5 gives 0.75; with a cancel progress of 0.2 that becomes 0.6.
  const lockHint = useAnimatedStyle(() => {
    const rise = 0.5 + 0.5 * lockProgress(lockOffset.get(), lockTrigger);
    return { opacity: hint.get() * rise * (1 - cancelProgress(offset.get())) };
  });

  // Review is offered only for a locked take, the one state in which the pause button can be there
  // too.
  const actions = [
    { name: 'activate' },
    ...(locked ? [{ name: 'review', label: 'Пауза — остановить и открыть превью' }] : []),
    { name: 'switchMode', label: SWITCH_LABELS[mode] },
  ];
  // What is left after the two named actions is the plain activation: it sends a locked take, and
  // otherwise leaves the choice to `onA11yActivate`.
  const act = (name: string) => {
    if (name === 'review') onStop();
    else if (name === 'switchMode') onModeToggle();
    else if (locked) onSendNow();
    else onA11yActivate();
  };

  return (
    <View>
      {locked && isHeard ? <PauseButton onPress={onStop} /> : <LockHint style={lockHint} />}
      <GestureDetector gesture={gesture} touchAction="none">
        {/* It stays where it is: in a browser a finger loses what moves away under it. */}
        <View
          {...actionProps(actions, act)}
          collapsable={false}
          role="button"
          style={styles.circle}
          accessibilityLabel={labelOf(mode, recording, locked)}
        >
          <Animated.View style={[styles.drawn, place]}>
            {recording ? (
              <View style={[styles.circle, styles.on]}>
                <Icon
                  name={locked ? 'send' : icon}
                  size={locked ? 22 : 24}
                  color="onAccent"
                  style={locked && SEND_GLYPH_NUDGE}
                />
              </View>
            ) : (
              <FrostedSurface style={styles.circle} contentStyle={styles.content}>
                <Icon name={icon} size={22} color="accent" />
              </FrostedSurface>
            )}
          </Animated.View>
        </View>
      </GestureDetector>
    </View>
  );
}

/**
 * The key is the present mode and the text names the other one, to which the action leads.
 */
const SWITCH_LABELS = {
  voice: 'Переключить на видео',
  video: 'Переключить на голосовое',
};

const IDLE_LABELS = {
  voice: 'Голосовое сообщение — удерживайте для записи',
  video: 'Видеосообщение — удерживайте для записи',
};

/**
 * `isLocked` matters only during a recording; an idle button is described by its mode alone.
 */
const labelOf = (mode: CaptureMode, isRecording: boolean, isLocked: boolean) => {
  if (!isRecording) return IDLE_LABELS[mode];
  return isLocked
    ? 'Идёт запись — нажмите, чтобы отправить'
    : 'Идёт запись — нажмите, чтобы остановить';
};

/**
 * `drawn` takes no touches, so they land on the still circle beneath it, which has the same size.
 */
const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    circle: {
      width: RECORD_BUTTON_SIZE,
      height: RECORD_BUTTON_SIZE,
      borderRadius: radius.full,
    },
    content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    on: { alignItems: 'center', justifyContent: 'center', backgroundColor: color.accent },
    drawn: { pointerEvents: 'none', transformOrigin: RECORD_BUTTON_ORIGIN },
  });
