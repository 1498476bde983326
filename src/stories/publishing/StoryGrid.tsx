/*
 * Lays out the gallery as rows of square tiles under a camera tile, in a list that reads further
 * as its end comes near. Assets and loading flags come from the picking session, each selected by
 * its own `usePicking` call. The width decides the number of columns and the tile size, from which
 * the rows and their offsets in the list follow.
 */
import { useCallback, useMemo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { CameraTile } from '@/media/camera/CameraTile';
import { GalleryTile } from '@/media/gallery/GalleryTile';
import { type PickingSession, usePicking } from '@/media/gallery/picking';
import type { GalleryAsset } from '@/platform/gallery/gallery.types';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { RowList } from '@/ui/list/RowList';
import { useTheme } from '@/ui/theme';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { GAP, gridIn, rowsOf } from './grid';

interface StoryGridProps {
  picking: PickingSession;
  width: number;
  /** Nobody knows yet whether there is anything to show. */
  isReading: boolean;
  /**
   * True while the camera window is open or the screen is out of focus.
   */
  isCameraTaken: boolean;
  onPick: (id: string) => void;
  onOpenCamera: () => void;
}

/** The camera, and below it all photos and videos, of which one can be picked. */
export function StoryGrid(props: StoryGridProps) {
  const { picking, width, isReading, isCameraTaken, onOpenCamera } = props;
  const { color } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const assets = usePicking(picking, (state) => state.assets);
  const isLoading = usePicking(picking, (state) => state.isLoading);
  const isLoadingMore = usePicking(picking, (state) => state.isLoadingMore);
  // A width of 390 gives 3 columns of 128, and `placeOf` below then counts 130 for each row, tile
  // and gap together.
  const { columns, tile } = useMemo(() => gridIn(width), [width]);
  // Made anew only for other assets or another number of columns; a width that keeps the columns
  // just resizes the tiles.
  const rows = useMemo(() => rowsOf(assets, columns), [assets, columns]);
  // `props.onPick` may be a new function on each render. `pick` stays the same, and with it
  // `renderRow`, so the rows needn't be drawn again.
  const { pick } = useStableFunctions({ pick: (id: string) => props.onPick(id) });
  const renderRow = useCallback(
    (row: readonly GalleryAsset[]) => (
      <View style={styles.row}>
        {row.map((asset) => (
          <Tile key={asset.id} picking={picking} asset={asset} size={tile} onPick={pick} />
        ))}
      </View>
    ),
    [picking, tile, pick],
  );

  return (
    <RowList
      items={rows}
      keyOf={keyOfRow}
      renderRow={renderRow}
      placeOf={(index) => ({ offset: index * (tile + GAP), length: tile + GAP })}
      header={
        <View style={styles.row}>
          <CameraTile
            label="Снять на камеру"
            width={width}
            height={tile}
            isTaken={isCameraTaken}
            onPress={onOpenCamera}
          />
        </View>
      }
      empty={isReading || isLoading ? undefined : <EmptyNote text="В галерее пока пусто." />}
      onNearEnd={() => void picking.readMore()}
      footer={
        // As high with the spinner as without: a changed height would ask for the next page again.
        <View style={[styles.footer, { marginBottom: bottom }]}>
          {isLoadingMore && <ActivityIndicator color={color.accent} />}
        </View>
      }
    />
  );
}

/**
 * `rowsOf` makes no empty rows, so `first` exists. The key holds as long as the row begins with
 * the same asset.
 */
const keyOfRow = ([first]: readonly GalleryAsset[]) => first.id;

interface TileProps {
  picking: PickingSession;
  asset: GalleryAsset;
  size: number;
  onPick: (id: string) => void;
}

function Tile({ picking, asset, size, onPick }: TileProps) {
  // Selected in the tile and as a boolean, so that the value changes only for the tiles that start
  // or stop resolving. Selected in the grid, it would have to go through `renderRow` and change
  // that for all rows.
  const resolving = usePicking(picking, (state) => state.resolving === asset.id);
  return (
    <GalleryTile
      asset={asset}
      size={size}
      resolving={resolving}
      resolvingText="Загрузка…"
      onPress={() => onPick(asset.id)}
    />
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: GAP, paddingBottom: GAP },
  footer: { height: 56, alignItems: 'center', justifyContent: 'center' },
});
