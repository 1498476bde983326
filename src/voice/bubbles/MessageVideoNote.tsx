import { memo, useEffect, useRef, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { config } from '@/lib/config';
import { MediaPicture } from '@/media/MediaPicture';
import { MediaUploadOverlay } from '@/media/uploads/UploadOverlay';
import { GROWS, STILL } from '@/platform/lists/growth';
import { Pressable } from '@/platform/Pressable';
import { closeKeyboard } from '@/platform/typing/keyboard';
import { useWindowSize } from '@/platform/windowSize';
import { useAppSelector, useAppStore } from '@/store/hooks';
import { LONG_PRESS_DELAY_MS, useTapUnlessLongPress } from '@/ui/longPress';
import { theme, useTheme } from '@/ui/theme';

import { useOwnFile } from './useOwnFile';
import { nowPlayingFor, type ClipOrigin } from '../playback/clip';
import { getClipTime, seekHeldClip, toggleClip } from '../playback/player';
import { bubbleCircleSize } from '../videoNotes/growth';
import { HeldNote } from '../videoNotes/HeldNote';
import { NoteMark } from '../videoNotes/NoteMark';
import { useLocalPoster } from '../videoNotes/useLocalPoster';
import { AT_REST, type NoteGrowth, useNoteGrowth } from '../videoNotes/useNoteGrowth';
import { usePlaybackFailure } from '../videoNotes/usePlaybackFailure';

export interface MessageVideoNoteProps extends ClipOrigin, NoteGrowth {
  uri: string;
  posterUrl?: string;
  /** Names its row among those on screen. */
  rowKey: string;
  onLongPress?: () => void;
}

/** The list tells a moment late that a row has come on screen. */
const STARTS_MS = 1000;
/** So near its end, a note starts anew. */
const AT_END_S = 0.1;

/** The note that was last tapped: an earlier one may still wait for the keyboard to close. */
let latestStart: object | null = null;

/** A round video. It only shows what the one player of the app does with it. */
export const MessageVideoNote = memo(function MessageVideoNote(props: MessageVideoNoteProps) {
  const { rowKey, chatKey, messageId, clientId, from, authorName, grown = AT_REST } = props;
  const { color } = useTheme();
  const { width, height } = useWindowSize();
  const { getState } = useAppStore();
  const { clip: own, findClip } = useOwnFile({ uri: props.uri });
  const posterUrl = useLocalPoster(own.uri, props.posterUrl);
  const phase = useAppSelector(
    ({ audioPlayback: { nowPlaying } }) =>
      nowPlayingFor(nowPlaying, 'videoNote', own.uri, chatKey, messageId)?.phase,
  );
  const failure = usePlaybackFailure(own.uri);
  const [isStarting, setStarting] = useState(false);
  const isBusy = useRef(false);
  const circle = useRef<View>(null);
  const { videoNoteBubbleRatio: ratio, videoNoteBubbleMaxSize: cap } = config;
  const restSize = bubbleCircleSize(Math.min(width, height), ratio, cap);
  const size = grown.size ?? restSize;
  const growth = useNoteGrowth(circle, restSize, props);

  useEffect(() => {
    if (!isStarting) return;
    const timer = setTimeout(() => setStarting(false), STARTS_MS);
    return () => clearTimeout(timer);
  }, [isStarting]);

  const toggle = ({ uri }: { uri: string }) => {
    const origin = { chatKey, messageId, from, authorName, clientId };
    toggleClip({ kind: 'videoNote', uri, durationMs: 0, posterUrl, ...origin });
  };

  const start = async () => {
    const { currentTime, duration } = getClipTime();
    if (phase && duration > 0 && currentTime >= duration - AT_END_S) seekHeldClip(0);
    setStarting(true);
    const thisStart = {};
    latestStart = thisStart;
    const closing = closeKeyboard();
    if (closing) await closing;
    const clip = phase || own.uri === props.uri ? own : await findClip();
    // The user may have left meanwhile, or tapped another one.
    if (circle.current && latestStart === thisStart) toggle(clip);
  };

  const press = () => {
    if (isBusy.current || failure.isWaiting || getState().audioPlayback.recording) return;
    failure.forget();
    if (phase === 'playing' || phase === 'loading') return toggle(own);
    isBusy.current = true;
    void start().finally(() => {
      isBusy.current = false;
    });
  };

  const isPending = clientId !== undefined && messageId !== undefined && messageId < 0;
  const mark = <NoteMark phase={phase} isBare={!posterUrl} {...failure} />;
  return (
    <Animated.View
      ref={circle}
      style={[
        motion.circle,
        { width: size, height: size, backgroundColor: color.bubbleMine },
        !grown.isSmooth && STILL,
      ]}
    >
      <Pressable
        {...useTapUnlessLongPress(press, props.onLongPress)}
        delayLongPress={LONG_PRESS_DELAY_MS}
        role="button"
        accessibilityLabel={phase === 'playing' ? 'Пауза' : 'Видеосообщение — воспроизвести'}
        style={styles.content}
      >
        <MediaPicture uri={posterUrl} surface="poster" style={styles.poster} />
        {phase && (
          <HeldNote
            phase={phase}
            rowKey={rowKey}
            isStarting={isStarting}
            size={size}
            room={`${props.columnWidth}×${width}`}
            {...growth}
          />
        )}
        {isPending ? (
          <MediaUploadOverlay chatKey={chatKey} clientId={clientId} kind="videoNote">
            {mark}
          </MediaUploadOverlay>
        ) : (
          mark
        )}
      </Pressable>
    </Animated.View>
  );
});

const motion = css.create({
  circle: {
    borderRadius: theme.radius.full,
    overflow: 'hidden',
    transitionProperty: ['width', 'height'],
    ...GROWS,
  },
});

const styles = StyleSheet.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  poster: { position: 'absolute', width: '100%', height: '100%' },
});
