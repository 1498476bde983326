import { useEffect, type ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';

import { cancelPress } from '@/platform/cancelPress';
import { Pressable } from '@/platform/Pressable';
import { useWindowSize } from '@/platform/windowSize';
import { useExpanded } from '@/ui/layout/breakpoint';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useSize } from '@/ui/layout/useSize';
import { useDropQuestion } from '@/ui/sheet';

import {
  CONTROLS_FADE_MS,
  CONTROLS_HIDE_SHIFT_PX,
  useControlsAutohide,
} from './controls/useControlsAutohide';

interface ControlsArea {
  /** A wide screen: the controls never hide, and minimising is one of them. */
  expanded: boolean;
  rowWidth: number;
  /** For each control, so that nobody moves through hidden ones. */
  onFocus: () => void;
}

interface CallMediaFrameProps {
  callId: string;
  /** Where the controls lie. */
  bottomHostStyle: StyleProp<ViewStyle>;
  /** Gets the measured height of the controls, which it keeps clear of; 0 at first. */
  renderStage: (bottomStackHeight: number, areControlsHidden: boolean) => ReactNode;
  renderControls: (area: ControlsArea) => ReactNode;
  /** What lies above the stage, like notices. */
  children?: ReactNode;
}

/** What the user sees of a running call, however its media travel: the stage, and controls that go when unused. */
export function CallMediaFrame({
  callId,
  bottomHostStyle,
  renderStage,
  renderControls,
  children,
}: CallMediaFrameProps) {
  const expanded = useExpanded();
  const window = useWindowSize();
  const { hidden, reveal } = useControlsAutohide({ enabled: !expanded, callId });
  const justShown = useJustOpened(hidden);
  const [controls, measure] = useSize();
  /** Hears of every touch and takes none. */
  const noteTouch = () => {
    reveal();
    return false;
  };
  /** A tap that brings the controls back, and those that follow in haste, press nothing. Swipes and pinches count. */
  const wake = () => {
    reveal();
    if (!hidden) return justShown.onStartShouldSetResponderCapture();
    cancelPress();
    return true;
  };

  // A menu of the call has nothing more to offer when the call is over.
  const dropQuestion = useDropQuestion();
  useEffect(() => dropQuestion, [dropQuestion]);

  const shown = useSharedValue(1);
  useEffect(() => {
    shown.set(withTiming(hidden ? 0 : 1, { duration: CONTROLS_FADE_MS }));
  }, [hidden, shown]);
  const fade = useAnimatedStyle(() => ({
    opacity: shown.get(),
    transform: [{ translateY: interpolate(shown.get(), [0, 1], [CONTROLS_HIDE_SHIFT_PX, 0]) }],
  }));

  return (
    <>
      <View style={styles.cover} onStartShouldSetResponderCapture={wake}>
        {renderStage(controls.height, hidden)}
      </View>
      {children}
      {/* For keys: the stage hears of fingers by itself. */}
      {hidden && (
        <Pressable
          role="button"
          accessibilityLabel="Показать панель управления"
          onPress={reveal}
          style={styles.wakeButton}
        />
      )}
      <View
        style={[bottomHostStyle, hidden ? styles.untouchable : styles.passing]}
        onLayout={measure}
        onStartShouldSetResponderCapture={noteTouch}
      >
        <Animated.View style={fade} {...justShown}>
          {renderControls({ expanded, rowWidth: controls.width || window.width, onFocus: reveal })}
        </Animated.View>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  // A browser would scroll with them, or leave the call for the page before.
  cover: { ...StyleSheet.absoluteFill, touchAction: 'none' } as ViewStyle,
  wakeButton: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  passing: { pointerEvents: 'box-none' },
  untouchable: { pointerEvents: 'none' },
});
