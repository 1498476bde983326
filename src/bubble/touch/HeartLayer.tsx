/*
 * Draws a heart over a whole list at the point where a finger tapped. Rows get `burst` from the
 * context; it measures the layer, turns window coordinates into the layer's own and stores the
 * place with a rising count. The count is the key of `Heart`, so another tap mounts a new one and
 * its animation starts from zero.
 */
import {
  createContext,
  use,
  useCallback,
  useEffect,
  useRef,
  useState,
  type ReactNode,
} from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

import type { Point } from '@/lib/geometry';
import { reactionOf } from '@/messages/reactions/available';
import { measureView } from '@/platform/measureView';
import { Text } from '@/ui/text';

const POP_MS = 120;
const FADE_MS = 210;
/**
 * Also the line height of the glyph, and halved to centre the box: a finger at x = 100 puts its
 * left edge at 64.
 */
const BOX = 72;

const HeartContext = createContext<(finger: Point) => void>(() => {});

/** Lets a heart jump up from under the finger, whose place is given in window coordinates. */
export const useHeartBurst = () => use(HeartContext);

/** Shows the hearts of all rows in it: one in a row would be cut off by the row above. */
export function HeartLayer({ children }: { children: ReactNode }) {
  const layer = useRef<View>(null);
  const [heart, setHeart] = useState<(Point & { count: number }) | null>(null);
  // Keeps its identity, so a new heart doesn't redraw the rows that read the context.
  const burst = useCallback((finger: Point) => {
    measureView(layer.current, ({ x, y }) =>
      setHeart((last) => ({ x: finger.x - x, y: finger.y - y, count: (last?.count ?? 0) + 1 })),
    );
  }, []);
  return (
    <HeartContext value={burst}>
      <View ref={layer} style={styles.layer}>
        {children}
        {heart && <Heart key={heart.count} x={heart.x} y={heart.y} />}
      </View>
    </HeartContext>
  );
}

function Heart({ x, y }: Point) {
  const progress = useSharedValue(0);
  // Up to 1 in 120 ms and back to 0 in 210. The heart then stays mounted, unseen at opacity 0,
  // until the next one replaces it.
  useEffect(() => {
    const pop = withTiming(1, { duration: POP_MS });
    progress.set(withSequence(pop, withTiming(0, { duration: FADE_MS })));
  }, [progress]);

  // At 0 the scale is 0.4; at 1 it is 1.2, with the heart 12 higher.
  const motion = useAnimatedStyle(() => {
    const shown = progress.get();
    return {
      opacity: shown,
      transform: [{ translateY: -12 * shown }, { scale: 0.4 + 0.8 * shown }],
    };
  });
  return (
    <Animated.View
      aria-hidden
      style={[styles.box, { left: x - BOX / 2, top: y - BOX / 2 }, motion]}
    >
      <Text allowFontScaling={false} style={styles.heart}>
        {reactionOf('love')?.emoji}
      </Text>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1 },
  box: {
    position: 'absolute',
    width: BOX,
    height: BOX,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
  heart: { fontSize: 56, lineHeight: BOX },
});
