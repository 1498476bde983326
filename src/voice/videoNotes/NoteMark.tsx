import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { Icon, Ionicon } from '@/ui/controls';
import { useTheme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import type { ClipPhase } from '../playback/clip';

interface NoteMarkProps {
  phase?: ClipPhase;
  /** The server isn't ready with it yet. */
  isWaiting?: boolean;
  isBroken?: boolean;
}

/** Over the middle of a video note: what a tap does, or what it waits for. */
export function NoteMark({ phase, isWaiting = false, isBroken = false }: NoteMarkProps) {
  const { color } = useTheme();
  const isLoading = phase === 'loading';
  if (isBroken) return <Icon name="refresh-cw" size={26} color="onMedia" style={styles.inert} />;
  if (isWaiting) return <Spinner />;
  return (
    <>
      <Animated.View style={[motion.play, (isLoading || phase === 'playing') && motion.away]}>
        <Ionicon
          name="play"
          size={22}
          color="onMedia"
          style={{ textShadowColor: color.scrimControl, textShadowRadius: 6 }}
        />
      </Animated.View>
      {isLoading && <LateSpinner />}
    </>
  );
}

const PATIENCE_MS = 250;

/** Most notes start at once, and a spinner would only flash. */
function LateSpinner() {
  const isLate = useHasPassed(PATIENCE_MS);
  return (
    isLate && (
      <View style={styles.over}>
        <Spinner />
      </View>
    )
  );
}

/** Its plate shows it on a bright picture, too. */
function Spinner() {
  const { color } = useTheme();
  return (
    <View style={[styles.plate, { backgroundColor: color.scrimControl }]}>
      <ActivityIndicator size="small" color={color.onMedia} />
    </View>
  );
}

const styles = StyleSheet.create({
  inert: { pointerEvents: 'none' },
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  plate: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    pointerEvents: 'none',
  },
});

const motion = css.create({
  play: {
    // Its middle is left of where the eye sees it.
    marginLeft: 6,
    pointerEvents: 'none',
    opacity: 1,
    transitionProperty: 'opacity',
    transitionDuration: 180,
  },
  away: { opacity: 0 },
});
