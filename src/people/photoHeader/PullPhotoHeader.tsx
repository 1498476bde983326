import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { RowList, type RowListProps } from '@/ui/list/RowList';
import { theme, useTheme, type ThemeColorName } from '@/ui/theme';

/** Long lists live in the header's own scroller: members, media, links. */
export type HeaderList<T> = Pick<
  RowListProps<T>,
  'items' | 'keyOf' | 'renderRow' | 'empty' | 'onNearEnd' | 'footer'
>;

export interface PullPhotoHeaderProps<T> {
  /** What can be shown as it is, the main photo first. Without any the header is plain. */
  photoUris: readonly string[];
  /** How much of the photo's height stays visible when the header rests collapsed. */
  heroVisible: number;
  /** Who this is: drawn on the collapsed header. A tap on it opens the photo. */
  collapsedHero: ReactNode;
  /** The same, for the open photo. */
  expandedCaption: ReactNode;
  tiles?: ReactNode;
  /** A bar that stays at the top. */
  pinned?: ReactNode;
  onSetMainPhoto?: (uri: string) => void;
  onDeletePhoto?: (uri: string) => void;
  collapsedFill?: ThemeColorName;
  list?: HeaderList<T>;
  children?: ReactNode;
}

/** The frame of a profile: a photo that can be pulled open, and all that is below it. */
export function PullPhotoHeader<T>(props: PullPhotoHeaderProps<T>) {
  const { collapsedHero, tiles, pinned, collapsedFill = 'accent', list, children } = props;
  const { color } = useTheme();
  const { top } = useSafeAreaInsets();
  const header = (
    <View>
      <View
        style={[
          styles.hero,
          { backgroundColor: color[collapsedFill], paddingTop: top + (pinned ? 52 : 12) },
        ]}
      >
        {collapsedHero}
        {tiles && <View style={styles.wide}>{tiles}</View>}
      </View>
      {children}
    </View>
  );
  return (
    <View style={[styles.fill, { backgroundColor: color.bg }]}>
      <RowList {...(list ?? NO_LIST)} header={header} />
      {pinned && <View style={[styles.pinned, { paddingTop: top + 8 }]}>{pinned}</View>}
    </View>
  );
}

const NO_LIST = { items: [], keyOf: String, renderRow: () => <View /> };

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hero: { alignItems: 'center', gap: theme.space.lg, paddingBottom: theme.space.lg },
  wide: { alignSelf: 'stretch' },
  pinned: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    width: '100%',
    maxWidth: theme.layout.content,
    marginHorizontal: 'auto',
    pointerEvents: 'box-none',
  },
});
