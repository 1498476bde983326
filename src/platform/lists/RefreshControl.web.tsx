import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View, type RefreshControlProps } from 'react-native';

/** How far the disc comes down, and how far the finger has to go for that after a first bit that may be a tap. */
const REACH = 64;
const DRAG = 120;
const TAP = 10;

/** The list is its child. In a browser a finger pulls the spinner down over it, as on an Android phone. */
export function RefreshControl({
  refreshing,
  onRefresh,
  colors,
  progressBackgroundColor,
  children,
}: RefreshControlProps) {
  const frame = useRef<View>(null);
  const [pull, setPull] = useState(0);

  useEffect(() => {
    if (refreshing) return;
    const scroller = (frame.current as unknown as HTMLElement).firstElementChild!;
    let start: Touch | null = null;
    let reached = 0;
    const move = (distance: number) => {
      // Nothing scrolls, so the row under the finger has to be told that this is no press.
      if (!reached && distance > TAP) scroller.dispatchEvent(new Event('scroll'));
      reached = Math.max(0, Math.min(1, (distance - TAP) / DRAG));
      setPull(reached);
    };
    const handlers = {
      touchstart: ({ touches }: TouchEvent) => {
        start = scroller.scrollTop === 0 && touches.length === 1 ? touches[0] : null;
      },
      touchmove: ({ touches }: TouchEvent) => {
        if (!start) return;
        const [x, y] = [touches[0].clientX - start.clientX, touches[0].clientY - start.clientY];
        // A finger that goes sideways first swipes a row.
        if (!reached && Math.abs(x) > Math.max(y, TAP)) start = null;
        else move(y);
      },
      touchend: () => {
        if (reached === 1) onRefresh?.();
        move(0);
      },
      touchcancel: () => move(0),
    };
    const entries = Object.entries(handlers) as [string, EventListener][];
    for (const [name, handler] of entries) scroller.addEventListener(name, handler);
    return () => {
      for (const [name, handler] of entries) scroller.removeEventListener(name, handler);
    };
  }, [refreshing, onRefresh]);

  const shown = refreshing ? 1 : pull;
  return (
    <View ref={frame} style={styles.frame}>
      {children}
      {shown > 0 && (
        <View
          style={[
            styles.disc,
            { backgroundColor: progressBackgroundColor },
            { opacity: shown, transform: [{ translateY: shown * REACH }] },
          ]}
        >
          <ActivityIndicator
            animating={refreshing || shown === 1}
            hidesWhenStopped={false}
            color={colors?.[0]}
          />
        </View>
      )}
    </View>
  );
}

const SIZE = 40;

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden' },
  disc: {
    position: 'absolute',
    top: -SIZE - 8,
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 1px 6px rgba(0, 0, 0, 0.25)',
    pointerEvents: 'none',
  },
});
