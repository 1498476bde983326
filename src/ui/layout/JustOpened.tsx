import { useLayoutEffect, useRef, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { ignoreTouch } from '@/platform/cancelPress';

import { touchSeries } from './touchSeries';

/** Whether the latest touch means what has opened here, and isn't the rest of a double tap that opened it. */
export function useIsMeant(opening?: unknown) {
  const openedBy = useRef<number>(undefined);
  useLayoutEffect(() => {
    openedBy.current = undefined;
    // What is touched before the first picture can't be meant either.
    const frame = requestAnimationFrame(() => (openedBy.current = series));
    const series = touchSeries();
    return () => cancelAnimationFrame(frame);
  }, [opening]);
  return () => openedBy.current !== undefined && openedBy.current !== touchSeries();
}

/**
 * For the view around something that has just opened. Whoever taps twice to open it means what was there
 * before, so the rest of these taps presses nothing; gestures have to ask `useIsMeant` themselves. Taps elsewhere,
 * scrolls and swipes work at once.
 */
export function useJustOpened(opening?: unknown) {
  const isMeant = useIsMeant(opening);
  return {
    onStartShouldSetResponderCapture() {
      const isTaken = !isMeant();
      if (isTaken) ignoreTouch();
      return isTaken;
    },
  };
}

interface JustOpenedProps {
  /** Tells apart what may open here. */
  opening?: unknown;
  children: ReactNode;
}

export function JustOpened({ opening, children }: JustOpenedProps) {
  return (
    <View style={styles.fill} {...useJustOpened(opening)}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
