import { useMemo, type ReactNode } from 'react';
import { StyleSheet, View, type ScrollViewProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { DragScrollView } from '@/platform/lists/DragScrollView';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { RowList, type RowListProps } from '@/ui/list/RowList';
import { theme, useTheme, type ThemeColorName } from '@/ui/theme';

import { headerGeometry } from './geometry';
import { PhotoBlock } from './PhotoBlock';
import { PinnedBar } from './PinnedBar';
import { useBox } from './useBox';
import { usePullDown } from './usePullDown';

/** Long lists live in the header's own scroller: members, media, links. */
export type HeaderList<T> = Pick<
  RowListProps<T>,
  'items' | 'keyOf' | 'renderRow' | 'placeOf' | 'empty' | 'onNearEnd' | 'footer'
>;

interface PullPhotoHeaderProps<T> {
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
  const { photoUris, heroVisible, collapsedHero, tiles, pinned } = props;
  const { collapsedFill = 'accent', list, children } = props;
  const { color, layout } = useTheme();
  const { top, left, right } = useSafeAreaInsets();
  const { frame, width, height } = useBox();
  const geometry = headerGeometry({ width, height }, heroVisible, layout.content);
  const { range } = geometry;
  const hasPhotos = photoUris.length > 0;
  const box = useMemo(() => (hasPhotos ? { height, range } : null), [hasPhotos, height, range]);
  const { pull, startAt, scroller, ...place } = usePullDown(box);
  const paddingBottom = useBottomSlotPad(theme.space.xl);
  const lowerInset = tiles ? ABOVE_TILES : 16;

  const renderScroller = (scrollerProps: ScrollViewProps) => (
    <DragScrollView
      {...scrollerProps}
      viewRef={scroller}
      drags={pull}
      onContentSizeChange={(contentWidth, contentHeight) => {
        scrollerProps.onContentSizeChange?.(contentWidth, contentHeight);
        if (contentHeight > 0) pull.changeContent(contentHeight);
      }}
      contentContainerStyle={[
        styles.column,
        { paddingBottom },
        hasPhotos && { minHeight: height + range },
      ]}
    />
  );

  return (
    <View
      style={[styles.fill, { backgroundColor: color.bg, paddingLeft: left, paddingRight: right }]}
    >
      <View {...frame} style={styles.fill}>
        <RowList
          {...(list ?? NO_LIST)}
          startAt={startAt}
          onScroll={pull.scroll}
          renderScroller={renderScroller}
          header={
            <>
              {hasPhotos ? (
                <PhotoBlock
                  {...props}
                  geometry={geometry}
                  {...place}
                  onOpen={pull.open}
                  lowerInset={lowerInset}
                  collapsedFill={collapsedFill}
                />
              ) : (
                <View
                  style={[
                    styles.plain,
                    { backgroundColor: color[collapsedFill], minHeight: heroVisible },
                    { paddingTop: top + (pinned ? 52 : 12), paddingBottom: lowerInset },
                  ]}
                >
                  {collapsedHero}
                  {tiles && <View style={styles.tiles}>{tiles}</View>}
                </View>
              )}
              {children}
            </>
          }
        />
        {pinned && (
          <PinnedBar {...place} heroVisible={heroVisible}>
            {pinned}
          </PinnedBar>
        )}
      </View>
    </View>
  );
}

/** The tiles' height, with the space below and above them. */
const ABOVE_TILES = 108;

const NO_LIST = { items: [], keyOf: String, renderRow: () => <View /> };

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: {
    width: '100%',
    maxWidth: theme.layout.content,
    alignSelf: 'center',
  },
  // Stands where the collapsed photo would, so that nothing moves when one comes or goes.
  plain: { alignItems: 'center', justifyContent: 'flex-end' },
  tiles: { position: 'absolute', left: 0, right: 0, bottom: 16 },
});
