/*
 * Shows a recorded clip in a row of controls that play, trim, discard or send it. The trim range
 * is the shared state: the track edits it, the player reads it in seconds to know what to play,
 * and the send button passes it on, so that what is heard is what is sent. The player's status
 * comes back as a time, from which the filled bars and the clock are worked out on each render.
 * While a finger drags, its own place stands in for the player's. Nothing is cut here.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';

import { warnBg } from '@/lib/warnBg';
import { createAudioBackend } from '@/platform/clips/audioBackend';
import { prepareTrimming } from '@/platform/clips/trimMedia';
import { Pressable } from '@/platform/Pressable';
import { AccentButton, FrostedSurface, Icon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { resampleWaveform, WAVEFORM_MAX_VALUE } from '../../waveform';
import type { RecordedClip } from '../takes';
import type { TrimWindow } from './trimming';
import { useTrimRange, TrimTrack } from './TrimTrack';
import { useTakePlayer } from './useTakePlayer';

/**
 * Both the number of bars drawn and the scale of the filled part: half of the take fills 20 of the
 * 40.
 */
const BARS = 40;
/**
 * Has to hold the tallest bar, which is 3 + 17 = 20 high.
 */
const TRACK_HEIGHT = 20;
const REPORT_MS = 100;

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
  const range = useTrimRange(durationMs);
  /** Where a finger drags, as a share of the take. */
  const [scrub, setScrub] = useState<number | null>(null);
  // Set by the first play or drag and never reset. Until then the clock shows the take's length
  // instead of a place of 0:00.
  const [isTouched, setTouched] = useState(false);
  // Runs once on mount, not at the moment of sending. React would call a function returned by it
  // as the effect's cleanup.
  useEffect(prepareTrimming, []);

  const [time, setTime] = useState({ currentTime: 0, duration: 0 });
  const player = useTakePlayer(uri, {
    // The hook uses this as a state initialiser, so later renders don't replace the backend.
    createBackend: () => createAudioBackend(warnBg, REPORT_MS),
    getWindow: range.inSeconds,
    onStatus: setTime,
  });
  // In seconds. The recorder's length wins; the player's own stands in when that is 0, and the
  // total stays 0 until the player reports one.
  const total = durationMs > 0 ? durationMs / 1000 : time.duration;
  // Capped at 1 because the player may report a place past the recorded length. At 2 s of 8 s this
  // is 0.25, which fills 10 bars.
  const played = total > 0 ? Math.min(1, time.currentTime / total) : 0;
  // A drag to the very start is 0, which `||` would take for no drag at all.
  const shown = scrub ?? played;
  const seconds = isTouched || player.playing ? shown * total : total;

  const togglePlay = () => {
    if (player.playing) return player.pause();
    setTouched(true);
    void player.play();
  };
  // Turns a share into seconds: 0.25 of an 8 s take seeks to 2. Without a known length there is no
  // place to seek to, so the drag is ignored.
  const scrubTo = (place: number) => {
    if (!total) return;
    // Moves the bars with the finger at once, without waiting for the player's next report.
    setScrub(place);
    setTouched(true);
    player.seekTo(place * total);
  };

  // Holding a trim handle pauses playback; any other hold leaves it running. Letting go clears the
  // dragged share, and the bars follow the player again.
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
        <View style={styles.track}>
          <TrimTrack
            range={range}
            durationMs={durationMs}
            overhang={8}
            cover={styles.cutOff}
            grip="accent"
            onHold={(held) => held === 'handle' && player.pause()}
            onMove={scrubTo}
            onLetGo={() => setScrub(null)}
          >
            <View style={styles.bars}>
              <Bars waveform={waveform} filled={Math.round(shown * BARS)} />
            </View>
          </TrimTrack>
        </View>
      </FrostedSurface>
      <AccentButton
        label="Отправить голосовое"
        onPress={() => onSend(range.window())}
        style={styles.send}
      >
        <Icon name="send" size={18} color="onAccent" style={styles.sendGlyph} />
      </AccentButton>
    </Animated.View>
  );
}

function Bars({ waveform, filled }: { waveform?: readonly number[]; filled: number }) {
  const styles = useThemedStyles(createStyles);
  // A missing and an empty waveform both end as no values, and then all bars are 5 high.
  const values = waveform?.length ? resampleWaveform(waveform, BARS) : [];
  return Array.from({ length: BARS }, (_, i) => {
    // Silence still leaves a bar of 3, half of the greatest value gives 11.5, and the greatest
    // gives 20.
    const height = values.length ? 3 + (values[i] / WAVEFORM_MAX_VALUE) * 17 : 5;
    return <View key={i} style={[styles.bar, i < filled && styles.filled, { height }]} />;
  });
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flex: 1, flexDirection: 'row', alignItems: 'flex-end', gap: space.xs },
    pill: {
      flex: 1,
      minHeight: 40,
      borderRadius: radius.pill,
      backgroundColor: color.surface,
      boxShadow: `0 0 0 1px ${color.border}`,
    },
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
    cutOff: { backgroundColor: color.surface, opacity: 0.75 },
    filled: { backgroundColor: color.accent },
    send: { boxShadow: '0 2px 6px rgba(0,0,0,0.35)' },
    sendGlyph: { transform: [{ translateX: -1 }, { translateY: 2 }] },
  });
