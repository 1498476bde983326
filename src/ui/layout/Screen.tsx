import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useWindowSize } from '@/platform/windowSize';

import { theme, useTheme, type ThemeColorName } from '../theme';

type Edge = 'top' | 'bottom';

const BOTTOM = ['bottom'] as const;

export interface ScreenProps {
  children?: ReactNode;
  /** The safe-area edges to keep clear of, besides both sides. */
  edges?: readonly Edge[];
  background?: ThemeColorName;
  /** The content column's greatest width; null lets it fill the window. */
  maxWidth?: number | null;
}

export function Screen({
  children,
  edges = BOTTOM,
  background = 'bg',
  maxWidth = theme.layout.content,
}: ScreenProps) {
  const { color } = useTheme();
  // Not the package's own view: on the phone that knows only of the system's bars, not of a minimised call.
  const insets = useSafeAreaInsets();
  const clear = (edge: Edge) => (edges.includes(edge) ? insets[edge] : undefined);
  const room = {
    paddingTop: clear('top'),
    paddingBottom: clear('bottom'),
    paddingLeft: insets.left,
    paddingRight: insets.right,
  };
  return (
    <View style={[styles.fill, room, { backgroundColor: color[background] }]}>
      <View style={[styles.fill, maxWidth !== null && [styles.column, { maxWidth }]]}>
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { width: '100%', alignSelf: 'center' },
  cap: { width: '100%', maxWidth: theme.layout.content, alignSelf: 'center' },
});

/** For lists and columns that are not the screen's root. */
export const useContentCap = () => styles.cap;

/** How wide they are in a window of their own. */
export const useContentWidth = () => {
  const { left, right } = useSafeAreaInsets();
  return Math.min(useWindowSize().width - left - right, theme.layout.content);
};
