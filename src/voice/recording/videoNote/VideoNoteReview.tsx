/*
 * Shows a recorded video note for a last look before it is sent: it plays in a circle, and a strip
 * of stills below serves to seek and to trim. The trim range ties the parts together: the track
 * works on it, the player reads its window in seconds, the ring measures progress within it, and
 * sending hands it on. Playback status and a moving finger go through the same function, so the
 * ring follows either of them.
 */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

import { SEND_GLYPH_NUDGE } from '@/composer/metrics';
import { warnBg } from '@/lib/warnBg';
import type { ClipStatus } from '@/platform/clips/clipBackend';
import { ClipVideoView } from '@/platform/clips/ClipVideoView';
import { prepareTrimming } from '@/platform/clips/trimMedia';
import { createVideoBackend } from '@/platform/clips/videoBackend';
import { Pressable } from '@/platform/Pressable';
import { AccentButton, Icon } from '@/ui/controls';
import { type ThemeTokens, useThemedStyles } from '@/ui/theme';

import type { CaptureSession } from '../captureSession';
import type { RecordedClip } from '../takes';
import { CaptureRow } from './CaptureRow';
import { RoundButton } from './RoundButton';
import { useComposerShift } from './useComposerShift';
import { useFrames } from './useFrames';
import { NoteMark } from '../../videoNotes/NoteMark';
import { VideoNoteProgressRing } from '../../videoNotes/ring/VideoNoteProgressRing';
import { HANDLE_HALF } from '../review/trimHandles';
import type { TrimWindow } from '../review/trimming';
import { useTrimRange, TrimTrack } from '../review/TrimTrack';
import { useTakePlayer } from '../review/useTakePlayer';

const STRIP_HEIGHT = 44;

interface VideoNoteReviewProps {
  capture: CaptureSession;
  clip: RecordedClip;
  /** Of the circle. */
  size: number;
  /** Null stands for the whole take. */
  onSend: (window: TrimWindow | null) => void;
  onDiscard: () => void;
}

/** Give it the clip's address as its React key. */
export function VideoNoteReview(props: VideoNoteReviewProps) {
  const { capture, clip, size, onSend, onDiscard } = props;
  const { uri, durationMs } = clip;
  const styles = useThemedStyles(createStyles);
  // Its ends are fractions of the clip from 0 to 1, not times; they are read when needed, so a
  // moving handle doesn't have to render this view again.
  const range = useTrimRange(durationMs);
  const frames = useFrames(clip);
  const progress = useSharedValue(0);
  /** Until something else is looked for, the first still is seen: a phone shows nothing of a new video. */
  const [isAtStart, setAtStart] = useState(true);
  useEffect(prepareTrimming, []);

  // Turns a time in the clip into the ring's share of the trimmed window. In a clip of 10000 ms
  // cut to 0.2–0.7, second 4 is place 0.4, and (0.4 - 0.2) / 0.5 fills 0.4 of the ring.
  const show = (seconds: number) => {
    const place = (seconds * 1000) / durationMs;
    const left = range.end.get() - range.start.get();
    // Handles that meet leave no width to divide by, so the ring is empty then. A time outside the
    // window is held at 0 or 1.
    progress.set(left > 0 ? Math.min(1, Math.max(0, (place - range.start.get()) / left)) : 0);
  };
  const player = useTakePlayer(uri, {
    createBackend: () => createVideoBackend(warnBg, true),
    getWindow: range.inSeconds,
    onStatus({ currentTime, playing }: ClipStatus) {
      show(currentTime);
      // A status that comes while paused leaves the still in place; only playback or a seek takes
      // it away.
      if (playing) setAtStart(false);
    },
  });
  // The track speaks in fractions and the player in seconds: 0.25 of 8000 ms is second 2. The ring
  // is moved here at once rather than with the player's next status.
  const seekTo = (place: number) => {
    const seconds = (place * durationMs) / 1000;
    setAtStart(false);
    player.seekTo(seconds);
    show(seconds);
  };

  const shift = useComposerShift(capture);
  // The circle is centred in the whole area, so half the shift centres it in what is left above. A
  // panel 300 high shifts the composer by -300 and the circle by -150.
  const aboveKeyboard = useAnimatedStyle(() => ({ transform: [{ translateY: shift.get() / 2 }] }));
  // Holding the track pauses playback and moving seeks. Letting go plays again only if the track
  // itself was held: after a handle is dragged, the video stays paused.
  return (
    <>
      <Animated.View style={[styles.centre, aboveKeyboard]}>
        <Pressable
          role="button"
          accessibilityLabel={player.playing ? 'Пауза' : 'Воспроизвести видеосообщение'}
          onPress={() => (player.playing ? player.pause() : void player.play())}
          style={[styles.circle, { width: size, height: size }]}
        >
          <ClipVideoView player={player.backend.player()} style={StyleSheet.absoluteFill} />
          {isAtStart && frames[0] && (
            <Image fadeDuration={0} source={{ uri: frames[0] }} style={styles.poster} />
          )}
          <VideoNoteProgressRing progress={progress} playing={player.playing} />
          <NoteMark phase={player.playing ? 'playing' : undefined} />
        </Pressable>
      </Animated.View>
      <CaptureRow capture={capture}>
        <RoundButton icon="trash-2" label="Удалить запись" color="danger" onPress={onDiscard} />
        <View
          accessibilityLabel="Раскадровка — потяните, чтобы просмотреть; края — обрезать"
          style={styles.strip}
        >
          <TrimTrack
            range={range}
            durationMs={durationMs}
            cover={styles.cutOff}
            grip="onMedia"
            onHold={player.pause}
            onMove={seekTo}
            onLetGo={(held) => held === 'track' && void player.play()}
          >
            <View style={styles.frames}>
              {frames.map((frame, i) => (
                <View key={i} style={styles.frame}>
                  {frame && <Image source={{ uri: frame }} style={styles.poster} />}
                </View>
              ))}
            </View>
          </TrimTrack>
        </View>
        <AccentButton label="Отправить видеосообщение" onPress={() => onSend(range.window())}>
          <Icon name="send" size={18} color="onAccent" style={SEND_GLYPH_NUDGE} />
        </AccentButton>
      </CaptureRow>
    </>
  );
}

/**
 * Touches beside the circle pass through its full-size wrapper to what lies beneath. Hidden
 * overflow is what cuts the video and the still to a round shape.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    centre: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      pointerEvents: 'box-none',
    },
    circle: {
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      overflow: 'hidden',
    },
    poster: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
    // A finger on the last handle must not send.
    strip: { flex: 1, height: STRIP_HEIGHT, marginHorizontal: HANDLE_HALF - space.sm },
    frames: {
      flex: 1,
      flexDirection: 'row',
      borderRadius: radius.md,
      overflow: 'hidden',
      backgroundColor: color.scrimControl,
    },
    frame: { flex: 1 },
    cutOff: { backgroundColor: color.scrim, opacity: 0.6 },
  });
