/*
 * Lays the buttons over the camera's picture: close and flash at the top, the choice of mode, the
 * shutter and the switch of cameras at the bottom. It keeps no state of its own. A press hands the
 * changed setting to onChange, or calls onShutter or onClose, and the new look comes back through
 * state and settings. The phase decides what can be used: recording hides the modes and the camera
 * switch, while busy disables them.
 */
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { useWindowSize } from '@/platform/windowSize';
import { OverlayButton, Ionicon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { Shutter } from './Shutter';
import type { ViewfinderProps } from './Viewfinder';

/**
 * Thanks to as const, a tab's mode stays the literal picture or video when it is passed to
 * onChange, and not just a string.
 */
const MODES = [
  { mode: 'picture', label: 'Фото' },
  { mode: 'video', label: 'Видео' },
] as const;

interface CameraControlsProps extends Omit<ViewfinderProps, 'onShutter'> {
  /** The user has forbidden the microphone for good. */
  isMute: boolean;
  /**
   * Takes the place of the viewfinder's own onShutter. It gets no arguments, so whoever passes it
   * must know the mode and phase already.
   */
  onShutter: () => void;
}

export function CameraControls(props: CameraControlsProps) {
  const { state, settings, allowVideo, isMute, onChange, onShutter, onClose } = props;
  const { facing, mode, flash } = settings;
  const isVideo = mode === 'video';
  // This comparison also narrows the type: state.seconds is read below only while recording.
  const isRecording = state.phase === 'recording';
  const isBusy = state.phase === 'busy';
  const insets = useSafeAreaInsets();
  // The hint about the missing sound stands at three tenths of the window's height, so 240 from
  // the bottom in a window of 800. It follows when the window is turned or resized.
  const { height } = useWindowSize();
  // Both bars share this padding, which keeps their contents clear of notches and rounded corners
  // when the phone lies on its side.
  const sides = {
    paddingLeft: insets.left + theme.space.lg,
    paddingRight: insets.right + theme.space.lg,
  };

  // The close and flash buttons work in every phase. The flash label names what a press will do,
  // whereas its icon shows the present setting.
  return (
    <>
      {isVideo && isMute && (
        <View style={[styles.hint, { bottom: height * 0.3 }]}>
          <Text variant="caption" color="onMedia" style={styles.hintText}>
            Нет доступа к микрофону — видео запишется без звука
          </Text>
        </View>
      )}
      <View style={[styles.top, sides, { top: insets.top + theme.space.sm }]}>
        <OverlayButton label="Закрыть камеру" onPress={onClose}>
          <Ionicon name="close" size={24} color="onMedia" />
        </OverlayButton>
        {isRecording && (
          <View role="timer" style={styles.pill}>
            <View style={styles.dot} />
            <Text weight="semibold" color="onMedia" style={styles.time}>
              {formatClock(state.seconds)}
            </Text>
          </View>
        )}
        <OverlayButton
          label={flash ? 'Выключить вспышку' : 'Включить вспышку'}
          onPress={() => onChange({ flash: !flash })}
        >
          <Ionicon name={flash ? 'flash' : 'flash-off'} size={24} color="onMedia" />
        </OverlayButton>
      </View>
      <View style={[styles.bottom, sides, { bottom: insets.bottom + theme.space.lg }]}>
        <View style={styles.modeRow}>
          {allowVideo && !isRecording && (
            <View role="tablist" style={styles.modes}>
              {MODES.map((tab) => (
                <Pressable
                  key={tab.mode}
                  role="tab"
                  aria-selected={tab.mode === mode}
                  disabled={isBusy}
                  onPress={() => onChange({ mode: tab.mode })}
                  style={[styles.mode, tab.mode === mode && styles.chosen]}
                >
                  <Text
                    size={14}
                    weight="semibold"
                    color={tab.mode === mode ? 'onMedia' : 'onMediaMuted'}
                  >
                    {tab.label}
                  </Text>
                </Pressable>
              ))}
            </View>
          )}
        </View>
        <View style={styles.actions}>
          <View style={styles.side} />
          <Shutter
            isVideo={isVideo}
            isRecording={isRecording}
            isBusy={isBusy}
            onPress={onShutter}
          />
          <View style={styles.side}>
            {!isRecording && (
              <OverlayButton
                label="Переключить камеру"
                disabled={isBusy}
                onPress={() => onChange({ facing: facing === 'back' ? 'front' : 'back' })}
              >
                <Ionicon name="camera-reverse-outline" size={24} color="onMedia" />
              </OverlayButton>
            )}
          </View>
        </View>
      </View>
    </>
  );
}

/**
 * The row of modes keeps its height of 40 when the tabs are hidden, so the shutter doesn't jump
 * when a recording starts. The two sides of equal width keep the shutter in the middle, with or
 * without the camera switch. The bars use box-none so that touches between the buttons reach what
 * lies beneath, and the hint takes no touches at all.
 */
const styles = StyleSheet.create({
  hint: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  hintText: {
    maxWidth: theme.layout.form,
    marginHorizontal: theme.space.xl,
    paddingHorizontal: theme.space.md,
    paddingVertical: theme.space.sm,
    borderRadius: theme.radius.md,
    backgroundColor: theme.color.scrimControl,
    textAlign: 'center',
    overflow: 'hidden',
  },
  top: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.space.sm,
    paddingHorizontal: theme.space.md,
    paddingVertical: 6,
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.color.danger },
  time: { fontVariant: ['tabular-nums'] },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    gap: theme.space.lg,
    pointerEvents: 'box-none',
  },
  modeRow: { height: 40 },
  modes: {
    flex: 1,
    flexDirection: 'row',
    padding: theme.space.xs,
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  mode: {
    justifyContent: 'center',
    paddingHorizontal: theme.space.lg,
    borderRadius: theme.radius.full,
  },
  chosen: { backgroundColor: theme.color.onMediaTrack },
  actions: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    width: '100%',
    maxWidth: theme.layout.form,
    pointerEvents: 'box-none',
  },
  side: { width: 44 },
});
