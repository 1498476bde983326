/*
 * Draws the square cells of a picture grid, the rows that hold them and the play badge for videos.
 * A row lays out whatever cells it is given, and a cell puts its children over its picture. The
 * badge is such a child: it is positioned absolutely, so it sits in a corner of the cell without
 * moving the picture.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { MediaPicture } from '@/media/MediaPicture';
import { Pressable } from '@/platform/Pressable';
import { Icon, Ionicon } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { GAP } from './rows';

interface GridCellProps {
  /**
   * Null, or an empty string, shows an icon instead of a picture.
   */
  thumb: string | null;
  size: number;
  /**
   * Read out by screen readers; it isn't drawn.
   */
  label: string;
  onPress: () => void;
  /** What lies on the picture. */
  children?: ReactNode;
}

/**
 * The children come after the picture, which puts them on top of it. The size is set inline
 * because it depends on the width of the list, while the rest comes from the theme.
 */
export function GridCell({ thumb, size, label, onPress, children }: GridCellProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Pressable
      role="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [
        styles.cell,
        { width: size, height: size },
        pressed && styles.pressed,
      ]}
    >
      {thumb ? (
        <MediaPicture uri={thumb} surface="preview" style={styles.picture} />
      ) : (
        <Icon name="image" size={24} color="textMuted" />
      )}
      {children}
    </Pressable>
  );
}

/** A row of the grid. */
export function GridRow({ width, children }: { width: number; children: ReactNode }) {
  return <View style={[row, { width }]}>{children}</View>;
}

/**
 * The same gap stands between cells and below each row, so the grid is spaced evenly both ways.
 */
const row = { flexDirection: 'row', alignSelf: 'center', gap: GAP, paddingBottom: GAP } as const;

/**
 * The corner is also the name of a style below, so a new corner needs a style of the same name.
 */
export function PlayBadge({ corner }: { corner: 'bottomLeft' | 'topRight' }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.badge, styles[corner]]}>
      <Ionicon name="play" size={12} color="onMedia" style={styles.glyph} />
    </View>
  );
}

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    cell: {
      alignItems: 'center',
      justifyContent: 'center',
      overflow: 'hidden',
      backgroundColor: color.border,
    },
    pressed: { opacity: 0.7 },
    picture: { width: '100%', height: '100%' },
    badge: {
      position: 'absolute',
      width: 24,
      height: 24,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.full,
      backgroundColor: color.scrimControl,
    },
    bottomLeft: { left: 6, bottom: 6 },
    topRight: { right: 6, top: 6 },
    // A triangle looks centred when it stands a little to the right.
    glyph: { marginLeft: 2 },
  });
