import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { TransitionView } from '@/platform/TransitionView';
import { whenShown } from '@/platform/whenShown';

const FOLD_MS = 180;
/** What closes with a send goes as the list comes up to the new message, or the rows would sink first. */
const CLOSE_DELAY_MS = 50;

interface FoldingProps {
  open: boolean;
  children: ReactNode;
}

/** Content beside a list that comes, goes and grows without a jolt to what the list shows. */
export function Folding({ open, children }: FoldingProps) {
  /** Undefined while content that is there from the start hasn't been measured. */
  const [height, setHeight] = useState(open ? undefined : 0);
  const [isFolded, setFolded] = useState(!open);
  if (open && isFolded) setFolded(false);

  useEffect(() => {
    if (open || isFolded) return undefined;
    const timer = setTimeout(() => {
      setFolded(true);
      setHeight(0);
    }, CLOSE_DELAY_MS + FOLD_MS);
    return () => clearTimeout(timer);
  }, [open, isFolded]);

  if (isFolded) return null;
  return (
    <TransitionView
      pointerEvents={open ? 'auto' : 'none'}
      style={[styles.window, folds, open ? { height } : closes]}
    >
      <View onLayout={whenShown((content) => setHeight(content.height))} style={styles.content}>
        {children}
      </View>
    </TransitionView>
  );
}

const closes = { height: 0, transitionDelay: CLOSE_DELAY_MS } as const;

const folds = {
  transitionProperty: 'height',
  transitionDuration: FOLD_MS,
  transitionTimingFunction: 'ease-in-out',
} as const;

const styles = StyleSheet.create({
  window: { overflow: 'hidden' },
  // Keeps its own height, however little of it shows.
  content: { flexShrink: 0 },
});
