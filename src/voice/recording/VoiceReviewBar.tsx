/*
 * Shows a finished take for listening, trimming and sending. The two handles keep the chosen
 * window as shares of the take, from 0 to 1, in shared values that the gestures change on the UI
 * thread. Dragging a handle or the track also seeks the player, through `scrubTo`, so that one
 * hears and sees the chosen place. Playback stays within the window, and `send` turns the shares
 * into milliseconds.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  FadeIn,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { Pressable } from '@/platform/Pressable';
import { prepareTrimming } from '@/platform/trimMedia/trimMedia';
import { whenShown } from '@/platform/whenShown';
import { FrostedSurface, Icon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { resampleWaveform, WAVEFORM_MAX_VALUE } from '../waveform';
import { dragHandle, giveWay, HANDLE_HALF, minWindow } from './reviewTrack';
import type { RecordedClip } from './takes';
import type { TrimWindow } from './trimming';
import { useTakePlayer } from './useTakePlayer';

/**
 * Both the number of bars drawn and the number of values the waveform is resampled to, so each bar
 * has its value.
 */
const BARS = 40;
const TRACK_HEIGHT = 20;
/** Players report a place that a handle has chosen as a little before it. */
const NEARLY = 0.05;

interface VoiceReviewBarProps {
  clip: RecordedClip;
  /** Null stands for the whole take. */
  onSend: (window: TrimWindow | null) => void;
  onDiscard: () => void;
}

/** Give it the clip's address as its React key. */
export function VoiceReviewBar({ clip, onSend, onDiscard }: VoiceReviewBarProps) {
  const { uri, durationMs, waveform } = clip;
  const styles = useThemedStyles(createStyles);
  // Shares instead of seconds let the same values serve the layout, the player and the sending. A
  // change to them alone doesn't render the bar again.
  const start = useSharedValue(0);
  const end = useSharedValue(1);
  // Stays 0 until the track is laid out; places can't be worked out before that.
  const [width, setWidth] = useState(0);
  /** Where a finger drags, as a share of the take. */
  const [scrub, setScrub] = useState<number | null>(null);
  // Until the first play or drag, the clock shows the length of the take instead of 0:00.
  const [isTouched, setTouched] = useState(false);
  useEffect(prepareTrimming, []);

  // The player gets its bounds in seconds: shares 0.25 and 0.75 of 8000 ms give 2 and 6. An end
  // handle at rest gives Infinity, so a recorded length that is a little short doesn't cut off the
  // end.
  const player = useTakePlayer(uri, () => {
    const last = end.get() < 1 ? (end.get() * durationMs) / 1000 : Infinity;
    return { start: (start.get() * durationMs) / 1000, end: last };
  });
  // A take without a known length borrows that of the player, which may still be 0; hence the
  // checks before dividing by it or seeking.
  const total = durationMs > 0 ? durationMs / 1000 : player.duration;
  const played = total > 0 ? Math.min(1, player.currentTime / total) : 0;
  // While a finger drags, its place wins over the player's reports, which would otherwise pull the
  // bars back.
  const shown = scrub ?? played;
  const seconds = isTouched || player.playing ? shown * total : total;

  const togglePlay = () => {
    if (player.playing) return player.pause();
    setTouched(true);
    const first = start.get() * total;
    // If the file turns out shorter than the recorded length, the file's own end counts. For a
    // window from 2 to 6 s the limit is 5.95, so a press at 5.96 starts again at 2, while one at 4
    // goes on from there.
    const last = Math.min(end.get() * total, player.duration || total) - NEARLY;
    if (player.currentTime < first || player.currentTime >= last) player.seekTo(first);
    void player.play();
  };
  // Shared by the track and both handles. Before the layout or without a length, there is no place
  // to seek to, and nothing is marked as touched.
  const scrubTo = (place: number) => {
    if (!width || !total) return;
    setScrub(place);
    setTouched(true);
    player.seekTo(place * total);
  };
  // A touch outside the window is held at its nearer edge: on a track 200 wide, x = 180 gives 0.9,
  // and with the end at 0.75 it seeks to 0.75. The `|| 1` only avoids dividing by zero, as
  // `scrubTo` ignores a width of 0.
  const touchTrack = (x: number) =>
    scrubTo(Math.max(start.get(), Math.min(x / (width || 1), end.get())));
  const endScrub = () => setScrub(null);
  const send = () => {
    // Null spares an untouched take the trimming; shares 0.25 and 0.75 of 8000 ms are sent as 2000
    // and 6000.
    const isWhole = start.get() <= 0 && end.get() >= 1;
    onSend(isWhole ? null : { startMs: start.get() * durationMs, endMs: end.get() * durationMs });
  };

  // With no minimum distance, a mere tap seeks as well. The callbacks run on the UI thread, while
  // React state and the player belong to the JS thread, hence `scheduleOnRN`. `onFinalize` comes
  // after a cancelled gesture too, so `scrub` can't stay set.
  const touch = Gesture.Pan()
    .minDistance(0)
    .onBegin(({ x }) => scheduleOnRN(touchTrack, x))
    .onUpdate(({ x }) => scheduleOnRN(touchTrack, x))
    .onFinalize(() => scheduleOnRN(endScrub));
  // The covers darken what will be cut off: a window from 0.25 to 0.75 covers 25% on either side.
  const before = useAnimatedStyle(() => ({ width: `${start.get() * 100}%` }));
  const after = useAnimatedStyle(() => ({ width: `${(1 - end.get()) * 100}%` }));
  // A handle pauses the player when touched, then each move seeks, so playback doesn't run on from
  // under the finger.
  const handle = {
    width,
    least: minWindow(durationMs),
    onTouch: player.pause,
    onMove: scrubTo,
    onEnd: endScrub,
  };

  return (
    <Animated.View entering={FadeIn.duration(150)} style={styles.row}>
      <FrostedSurface style={styles.pill} contentStyle={styles.content}>
        <Pressable
          role="button"
          accessibilityLabel="Удалить запись"
          hitSlop={8}
          onPress={onDiscard}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <Icon name="trash-2" size={20} color="danger" />
        </Pressable>
        <Pressable
          role="button"
          accessibilityLabel={player.playing ? 'Пауза' : 'Прослушать запись'}
          hitSlop={8}
          onPress={togglePlay}
          style={({ pressed }) => [styles.play, pressed && styles.pressed]}
        >
          <Icon
            name={player.playing ? 'pause' : 'play'}
            size={16}
            color="onAccent"
            style={!player.playing && styles.playGlyph}
          />
        </Pressable>
        <Text variant="caption" color="textMuted" allowFontScaling={false} style={styles.clock}>
          {formatClock(Math.round(seconds))}
        </Text>
        <View style={styles.track} onLayout={whenShown((layout) => setWidth(layout.width))}>
          <GestureDetector gesture={touch} touchAction="none">
            <View style={styles.bars}>
              <Bars waveform={waveform} filled={Math.round(shown * BARS)} />
            </View>
          </GestureDetector>
          <Animated.View style={[styles.cover, styles.left, before]} />
          <Animated.View style={[styles.cover, styles.right, after]} />
          <Handle {...handle} edge="start" place={start} other={end} label="Начало отрезка" />
          <Handle {...handle} edge="end" place={end} other={start} label="Конец отрезка" />
        </View>
      </FrostedSurface>
      <Pressable
        role="button"
        accessibilityLabel="Отправить голосовое"
        onPress={send}
        style={({ pressed }) => [styles.send, pressed && styles.pressed]}
      >
        <Icon name="send" size={18} color="onAccent" style={styles.sendGlyph} />
      </Pressable>
    </Animated.View>
  );
}

/**
 * Without a waveform the bars are all 5 high and still show the progress. `filled` is a count:
 * with 20, the bars 0 to 19 are coloured.
 */
function Bars({ waveform, filled }: { waveform?: readonly number[]; filled: number }) {
  const styles = useThemedStyles(createStyles);
  const values = waveform?.length ? resampleWaveform(waveform, BARS) : [];
  return Array.from({ length: BARS }, (_, i) => {
    // From 3 for silence, so that a bar remains visible, up to 3 + 17 = 20 for the highest value,
    // which is `TRACK_HEIGHT`.
    const height = values.length ? 3 + (values[i] / WAVEFORM_MAX_VALUE) * 17 : 5;
    return <View key={i} style={[styles.bar, i < filled && styles.filled, { height }]} />;
  });
}

interface HandleProps {
  edge: 'start' | 'end';
  /** Its own, and that of the other one, as shares of the track. */
  place: SharedValue<number>;
  /**
   * Read at each move, since the other handle limits how far this one may go.
   */
  other: SharedValue<number>;
  label: string;
  /** Of the track. */
  width: number;
  /**
   * The least window, handed on to `dragHandle` along with the other handle's place.
   */
  least: number;
  onTouch: () => void;
  onMove: (place: number) => void;
  onEnd: () => void;
}

/**
 * Moves one edge of the window. The place is written on the UI thread, so the handle follows the
 * finger at once, and the parent then hears of it on the JS thread to seek.
 */
function Handle({ edge, place, other, label, width, least, onTouch, onMove, onEnd }: HandleProps) {
  const styles = useThemedStyles(createStyles);
  const from = useSharedValue(0);
  const drag = Gesture.Pan()
    .minDistance(0)
    .onBegin(() => {
      // `translationX` counts from the start of the gesture, so it must be added to the place held
      // then. Added to the current place, each update would count the earlier movement again.
      from.set(place.get());
      scheduleOnRN(onTouch);
    })
    .onUpdate(({ translationX }) => {
      // Before the layout, dividing by 0 would put a place that is no number into the shared
      // value.
      if (!width) return;
      place.set(dragHandle(edge, from.get(), translationX / width, other.get(), least));
      // Sends the place after `dragHandle` has limited it, not the finger's own, so the player
      // seeks to where the handle really stands.
      scheduleOnRN(onMove, place.get());
    })
    .onFinalize(() => scheduleOnRN(onEnd));
  // The distance between the handles in pixels decides how far this one's touch area steps aside,
  // so that two close handles can both be grasped. It is marked as a worklet because the animated
  // styles call it on the UI thread.
  const aside = () => {
    'worklet';
    return giveWay(edge, Math.abs(other.get() - place.get()) * width);
  };
  // Taking off `HANDLE_HALF` centres the handle on its place: on a track 200 wide, 0.25 puts the
  // centre at 50, plus the step aside.
  const position = useAnimatedStyle(() => ({
    transform: [{ translateX: place.get() * width - HANDLE_HALF + aside() }],
  }));
  // Takes the same step back, so the visible grip keeps marking the exact edge while only the
  // touch area has moved.
  const gripPosition = useAnimatedStyle(() => ({ transform: [{ translateX: -aside() }] }));
  return (
    <GestureDetector gesture={drag} touchAction="none">
      <Animated.View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={label}
        style={[styles.handle, position]}
      >
        <Animated.View style={[styles.grip, gripPosition]} />
      </Animated.View>
    </GestureDetector>
  );
}

/**
 * Bars and covers take no touches, which leaves them to the track's gesture below. The handles
 * reach 8 beyond the track above and below for an easier grasp, and start at `left: 0`, from which
 * their `translateX` is counted.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flex: 1, flexDirection: 'row', alignItems: 'flex-end', gap: space.xs },
    pill: { flex: 1, minHeight: 40, borderRadius: radius.pill },
    content: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingLeft: space.md,
      paddingRight: space.lg,
    },
    pressed: { opacity: 0.6 },
    play: {
      width: 30,
      height: 30,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 15,
      backgroundColor: color.accent,
    },
    playGlyph: { transform: [{ translateX: 2 }] },
    clock: { minWidth: 30, fontSize: 11, fontVariant: ['tabular-nums'] },
    track: { flex: 1, height: TRACK_HEIGHT },
    bars: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    bar: { pointerEvents: 'none', width: 2, borderRadius: 1, backgroundColor: color.accentTrack },
    filled: { backgroundColor: color.accent },
    cover: {
      position: 'absolute',
      top: 0,
      bottom: 0,
      backgroundColor: color.scrim,
      opacity: 0.35,
      pointerEvents: 'none',
    },
    left: { left: 0 },
    right: { right: 0 },
    handle: {
      position: 'absolute',
      top: -8,
      bottom: -8,
      left: 0,
      width: 2 * HANDLE_HALF,
      alignItems: 'center',
      justifyContent: 'center',
    },
    grip: {
      width: 4,
      height: TRACK_HEIGHT,
      borderRadius: 2,
      backgroundColor: color.onMedia,
      pointerEvents: 'none',
      boxShadow: '0 0 3px rgba(0,0,0,0.45)',
    },
    send: {
      width: 40,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 20,
      backgroundColor: color.accent,
      boxShadow: '0 2px 6px rgba(0,0,0,0.35)',
    },
    sendGlyph: { transform: [{ translateX: -1 }, { translateY: 2 }] },
  });
