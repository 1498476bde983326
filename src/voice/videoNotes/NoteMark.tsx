import type { ReactNode } from 'react';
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
  /** Without a picture below it. */
  isBare?: boolean;
}

/** Over the middle of a video note: what a tap does, or what it waits for. */
export function NoteMark({
  phase,
  isWaiting = false,
  isBroken = false,
  isBare = false,
}: NoteMarkProps) {
  const { color } = useTheme();
  const isLoading = phase === 'loading';
  if (isWaiting) return <Spinner />;
  if (isBroken) {
    return (
      <Plate isSeen={isBare}>
        <Icon name="refresh-cw" size={26} color="onMedia" />
      </Plate>
    );
  }
  return (
    <>
      <Animated.View style={[motion.play, (isLoading || phase === 'playing') && motion.away]}>
        <Plate isSeen={isBare}>
          <Ionicon
            name="play"
            size={22}
            color="onMedia"
            style={[styles.play, { textShadowColor: color.scrimControl, textShadowRadius: 6 }]}
          />
        </Plate>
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

/** On a bright picture, too. */
function Spinner() {
  const { color } = useTheme();
  return (
    <Plate isSeen>
      <ActivityIndicator size="small" color={color.onMedia} />
    </Plate>
  );
}

/** What is white can be seen on it. */
function Plate({ isSeen, children }: { isSeen: boolean; children: ReactNode }) {
  const { color } = useTheme();
  return (
    <View style={[styles.plate, isSeen && { backgroundColor: color.scrimControl }]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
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
  // Its middle is left of where the eye sees it.
  play: { marginLeft: 6 },
});

const motion = css.create({
  play: {
    pointerEvents: 'none',
    opacity: 1,
    transitionProperty: 'opacity',
    transitionDuration: 180,
  },
  away: { opacity: 0 },
});
