/*
 * Shows the clip that the player holds: a button to pause or resume it, its author and kind, a
 * cross that stops it, and a line that grows along the bottom edge. The clip itself comes from the
 * store, while its running time comes from the player's own hook. A tap on the text leaves a jump
 * request in the store and opens the chat, where useVoiceJump picks the request up.
 */
import { usePathname } from 'expo-router';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';

import { openChatFromAbove } from '@/navigation/openFromAbove';
import { Pressable } from '@/platform/Pressable';
import { parseChatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { IconButton } from '@/ui/controls';
import { theme, useTheme } from '@/ui/theme';
import type { NowPlaying } from '@/voice/playback/clip';
import { stopClip, toggleHeldClip, useClipProgress } from '@/voice/playback/player';
import { selectNowPlayingAuthor } from '@/voice/playback/selectors';
import { audioPlaybackActions } from '@/voice/playback/slice';

import { BarFrame } from './BarFrame';
import { TwoLines } from './TwoLines';

/** Nothing while no clip plays. */
export function VoicePlayerBar() {
  // The rest is a component of its own, so its hooks run only when there is a clip to give them.
  const clip = useAppSelector(({ audioPlayback }) => audioPlayback.nowPlaying);
  return clip && <Player clip={clip} />;
}

function Player({ clip }: { clip: NowPlaying }) {
  // An absent messageId becomes 0, which means that there is no message to jump to.
  const { kind, phase, chatKey, messageId = 0 } = clip;
  const dispatch = useAppDispatch();
  const path = usePathname();
  const author = useAppSelector((state) => selectNowPlayingAuthor(state, clip));
  const what = kind === 'videoNote' ? 'Видеосообщение' : 'Голосовое сообщение';
  // Only this phase offers to play; in any other the button shows the pause sign.
  const isPaused = phase === 'paused';

  // Without a chat a tap does nothing, and without a positive message id it just opens the chat.
  // The request goes into the store before the navigation and waits there until the chat is in
  // front and ready.
  const showMessage = () => {
    if (!chatKey) return;
    if (messageId > 0) dispatch(audioPlaybackActions.requestJump({ chatKey, messageId }));
    openChatFromAbove(path, parseChatKey(chatKey));
  };
  return (
    <BarFrame>
      <IconButton
        name={isPaused ? 'play' : 'pause'}
        size={20}
        color="accent"
        accessibilityLabel={isPaused ? 'Воспроизвести' : 'Пауза'}
        onPress={toggleHeldClip}
        style={styles.start}
      />
      <Pressable
        role="button"
        accessibilityLabel={`${what}, ${author}. Открыть`}
        onPress={showMessage}
        style={({ pressed }) => [styles.body, pressed && styles.pressed]}
      >
        <TwoLines title={author} detail={what} />
      </Pressable>
      <IconButton
        name="x"
        size={20}
        color="textMuted"
        accessibilityLabel="Закрыть плеер"
        onPress={stopClip}
        style={styles.end}
      />
      {/* Anew for each clip, or the line would run back. */}
      <Progress key={clip.uri} durationMs={clip.durationMs} />
    </BarFrame>
  );
}

/** The clip tells where it stands four times a second. */
const glides = {
  transitionProperty: 'width',
  transitionDuration: 250,
  transitionTimingFunction: 'linear',
} as const;

/** The only part that is drawn again as the clip plays. */
function Progress({ durationMs }: { durationMs: number }) {
  const { color } = useTheme();
  const { currentTime, duration } = useClipProgress();
  // The clip's length is in milliseconds, the player's times in seconds. The player's own duration
  // serves when the clip brings none.
  const total = durationMs > 0 ? durationMs / 1000 : duration;
  // For a clip of 8000 ms at second 2 this is 2 / 8 = 0.25, a width of 25%. An unknown length
  // gives 0 instead of a division by zero, and the cap keeps the line within the bar if the time
  // overruns the length.
  const share = total > 0 ? Math.min(1, currentTime / total) : 0;
  return (
    <Animated.View
      style={[styles.progress, glides, { width: `${share * 100}%`, backgroundColor: color.accent }]}
      pointerEvents="none"
    />
  );
}

/**
 * The progress line is positioned absolutely, so it takes no room among the buttons.
 */
const styles = StyleSheet.create({
  body: { flex: 1, flexDirection: 'row' },
  pressed: { opacity: 0.6 },
  // The glyphs, not their touch areas, line up with the bar's margins.
  start: { marginLeft: -10, marginRight: -theme.space.sm },
  end: { marginRight: -10 },
  progress: { position: 'absolute', left: 0, bottom: 0, height: 2 },
});
