/*
 * Lays out the assets of an album as rows of tiles, the first of which holds the camera. The
 * session supplies the assets, the scroll offset to start at and the next pages, while the
 * geometry module cuts the rows and tells the list where each one lies. Touches go up by asset id,
 * and each tile reads its own selection state, so the rows need no redrawing for a pick.
 */
import { useCallback, useMemo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { CameraTile } from '@/media/camera/CameraTile';
import { GalleryTile } from '@/media/gallery/GalleryTile';
import { usePicking, type PickingSession } from '@/media/gallery/picking';
import { selectionIndex, type TileGesture } from '@/media/gallery/selection';
import type { GalleryAsset } from '@/platform/gallery/gallery.types';
import { useKeyboardHeight } from '@/platform/typing/keyboard';
import { RowList } from '@/ui/list/RowList';
import { useTheme } from '@/ui/theme';

import { besideCamera, GAP, placeOfRow, rowsOf, type Grid, type Row } from './geometry';

interface TileHandlers {
  /** It keeps its identity. */
  onTouch: (id: string, gesture: TileGesture) => void;
}

interface AssetGridProps extends TileHandlers {
  picking: PickingSession;
  grid: Grid;
  /** It keeps its identity. */
  onOpenCamera: () => void;
}

/** The camera and all photos and videos of an album. */
export function AssetGrid({ picking, grid, onTouch, onOpenCamera }: AssetGridProps) {
  const { color } = useTheme();
  const keyboardHeight = useKeyboardHeight();
  const assets = usePicking(picking, (state) => state.assets);
  const shownAlbum = usePicking(picking, (state) => state.shownAlbum);
  // Loading a further page shows the spinner each time, but a first load does so only while the
  // assets fit beside the camera. With 3 columns that is 2 * (3 - 1) = 4 assets; from the fifth on
  // there is a row below to look at.
  const isLoading = usePicking(
    picking,
    ({ isLoading, isLoadingMore }) =>
      isLoadingMore || (isLoading && assets.length <= besideCamera(grid)),
  );
  // The same assets and grid give the same row objects, so a drawing for another reason, such as
  // the keyboard, does not cut them anew.
  const rows = useMemo(() => rowsOf(assets, grid), [assets, grid]);
  // Changes only with its dependencies, which is why the two handlers have to keep their identity.
  const renderRow = useCallback(
    ({ key, assets: inRow }: Row<GalleryAsset>) => {
      const tiles = inRow.map((asset) => (
        <Tile key={asset.id} {...{ asset, picking, onTouch }} size={grid.tile} />
      ));
      // Row '0' exists even for an empty album, so the camera can be reached there too.
      if (key !== '0') return <View style={styles.row}>{tiles}</View>;
      // The camera spans two tiles and the gap between them. A width of 360 gives 3 columns and
      // tiles of 116, so it is 2 * 116 + 3 = 235 high.
      return (
        <View style={[styles.row, styles.firstRow]}>
          <CameraTile width={grid.tile} height={2 * grid.tile + GAP} onPress={onOpenCamera} />
          <View style={styles.besideCamera}>{tiles}</View>
        </View>
      );
    },
    [picking, grid, onTouch, onOpenCamera],
  );

  return (
    <RowList
      // Another album begins at its top.
      key={shownAlbum}
      items={rows}
      keyOf={keyOfRow}
      renderRow={renderRow}
      placeOf={(index) => placeOfRow(grid, index)}
      startAt={picking.offset()}
      onScroll={picking.scrolled}
      onNearEnd={() => void picking.readMore()}
      footer={
        // As high with the spinner as without: a changed height would ask for the next page again.
        <View style={[styles.footer, { marginBottom: keyboardHeight }]}>
          {isLoading && <ActivityIndicator color={color.accent} />}
        </View>
      }
    />
  );
}

const keyOfRow = ({ key }: Row<GalleryAsset>) => key;

interface TileProps extends TileHandlers {
  picking: PickingSession;
  asset: GalleryAsset;
  size: number;
}

/** Follows the selection by itself, so that a pick draws no more than the tiles whose numbers change. */
function Tile({ picking, asset, size, onTouch }: TileProps) {
  const { id } = asset;
  const index = usePicking(picking, ({ selection }) => selectionIndex(selection, id));
  // Compared here and not in the drawing, so that the value changes only for the tile concerned.
  const resolving = usePicking(picking, (state) => state.resolving === id);
  return (
    <GalleryTile
      {...{ asset, size, index, resolving }}
      onPress={() => onTouch(id, 'tap')}
      onLongPress={() => onTouch(id, 'longPress')}
      onRingPress={() => onTouch(id, 'ring')}
    />
  );
}

/**
 * These paddings must match placeOfRow, which computes places without measuring. With tiles of 116
 * the first row is 3 + 235 + 3 = 241 high, as is 3 + 2 * 119 there; each later row is 116 + 3 =
 * 119.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: GAP, paddingLeft: GAP, paddingBottom: GAP },
  firstRow: { paddingTop: GAP },
  besideCamera: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  footer: { height: 56, alignItems: 'center', justifyContent: 'center' },
});
