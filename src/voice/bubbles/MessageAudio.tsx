import { memo } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';

import { PlainView } from '@/platform/PlainView';
import { Pressable } from '@/platform/Pressable';
import { Strokes } from '@/platform/Strokes';
import { useAppSelector } from '@/store/hooks';
import { Icon } from '@/ui/controls';
import { formatClock } from '@/ui/format/time';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { Text } from '@/ui/text';
import { theme, useTheme, type ThemeColorName } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import { useOwnFile } from './useOwnFile';
import { playedBars, TRACK, waveformStrokes } from './waveformPath';
import { nowPlayingFor, type ClipOrigin } from '../playback/clip';
import type { ClipTime } from '../playback/clipTime';
import { toggleClip, useClipProgress } from '../playback/player';

interface MessageAudioProps extends ClipOrigin {
  uri: string;
  durationMs: number;
  mine: boolean;
  waveform?: number[];
  onLongPress?: () => void;
}

type Sound = Pick<MessageAudioProps, 'uri' | 'durationMs' | 'waveform'>;

/** A voice message. It only shows what the one player of the app does with it. */
export const MessageAudio = memo(function MessageAudio(props: MessageAudioProps) {
  const { mine, chatKey, messageId, from, authorName, clientId } = props;
  const { clip, findClip } = useOwnFile<Sound>(props);
  const { uri, durationMs, waveform } = clip;
  const phase = useAppSelector(
    ({ audioPlayback: { nowPlaying } }) =>
      nowPlayingFor(nowPlaying, 'audio', uri, chatKey, messageId)?.phase,
  );
  const ink = mine ? OWN : OTHERS;

  const toggle = ({ uri, durationMs }: Sound) => {
    const origin = { chatKey, messageId, from, authorName, clientId };
    toggleClip({ kind: 'audio', uri, durationMs, ...origin });
  };
  const press = async () => {
    if (phase || uri === props.uri) toggle(clip);
    else toggle(await findClip());
  };

  const track = { waveform, durationMs, ink };
  const handlers = useTapUnlessLongPress(press, props.onLongPress);
  return (
    <PlainView style={styles.row}>
      <PlayButton phase={phase} ink={ink} {...handlers} />
      {phase ? <PlayingTrack {...track} /> : <Track {...track} time={START} />}
      <Icon name="mic" size={16} color={ink.glyph} style={styles.mic} />
    </PlainView>
  );
});

interface Ink {
  accent: ThemeColorName;
  onAccent: ThemeColorName;
  /** Also of the bars that are still to come, which are paler. */
  muted: ThemeColorName;
  glyph: ThemeColorName;
}

const OWN: Ink = {
  accent: 'bubbleMineAccent',
  onAccent: 'bubbleMine',
  muted: 'onBubbleMineMuted',
  glyph: 'onBubbleMine',
};
const OTHERS: Ink = {
  accent: 'accent',
  onAccent: 'onAccent',
  muted: 'textMuted',
  glyph: 'ink',
};

const PATIENCE_MS = 200;
const START: ClipTime = { currentTime: 0, duration: 0 };

interface PlayButtonProps {
  phase?: string;
  ink: Ink;
  onPress?: () => void;
  onLongPress?: () => void;
}

function PlayButton({ phase, ink, ...handlers }: PlayButtonProps) {
  const { color } = useTheme();
  const isPlaying = phase === 'playing';
  return (
    <Pressable
      role="button"
      accessibilityLabel={isPlaying ? 'Пауза' : 'Воспроизвести голосовое'}
      accessibilityState={{ busy: phase === 'loading' }}
      hitSlop={8}
      {...handlers}
      delayLongPress={LONG_PRESS_DELAY_MS}
      style={[styles.button, { backgroundColor: color[ink.accent] }]}
    >
      {phase === 'loading' ? (
        <Loading ink={ink} />
      ) : (
        <Icon
          name={isPlaying ? 'pause' : 'play'}
          size={18}
          color={ink.onAccent}
          style={!isPlaying && styles.play}
        />
      )}
    </Pressable>
  );
}

/** Most clips start at once, and a spinner would only flash. */
function Loading({ ink }: { ink: Ink }) {
  const { color } = useTheme();
  const isLate = useHasPassed(PATIENCE_MS);
  if (!isLate) return <Icon name="pause" size={18} color={ink.onAccent} />;
  return <ActivityIndicator size="small" color={color[ink.onAccent]} />;
}

interface TrackProps {
  waveform?: number[];
  durationMs: number;
  ink: Ink;
  time: ClipTime;
}

/** The only one that is drawn again while a clip plays. */
const PlayingTrack = (props: Omit<TrackProps, 'time'>) => (
  <Track {...props} time={useClipProgress()} />
);

function Track({ waveform, durationMs, ink, time: { currentTime, duration } }: TrackProps) {
  const { color } = useTheme();
  const strokes = waveformStrokes(waveform);
  const total = durationMs > 0 ? durationMs / 1000 : duration;
  const played = playedBars(total > 0 ? Math.min(1, currentTime / total) : 0);
  const toCome = { path: strokes.slice(played).join(''), color: color[ink.muted], opacity: 0.45 };
  const heard = { path: strokes.slice(0, played).join(''), color: color[ink.accent] };
  return (
    <PlainView style={styles.track}>
      <Strokes {...TRACK} strokes={played > 0 ? [toCome, heard] : [toCome]} />
      <Text variant="caption" color={ink.muted} style={styles.clock}>
        {formatClock(Math.round(currentTime > 0 ? currentTime : total))}
      </Text>
    </PlainView>
  );
}

const { space, radius } = theme;

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  button: {
    width: 40,
    height: 40,
    borderRadius: radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
  // Its middle is left of where the eye sees it.
  play: { marginLeft: 2 },
  // The clock stands on the line of the message's time.
  track: { alignSelf: 'flex-end', gap: space.xs },
  mic: { alignSelf: 'flex-start', marginTop: 6 },
  clock: { fontSize: 11 },
});
