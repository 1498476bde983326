import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { config } from '@/lib/config';
import type { Size } from '@/lib/geometry';

import type { MediaBox, MediaItem } from './mediaLayout';
import { MessageImage } from './MessageImage';
import { MessageVideo } from './MessageVideo';

const BLOCK_WIDTH = 240;
const GAP = 2;
const TILE_SIDE = (BLOCK_WIDTH - GAP) / 2;
const TILE = { width: TILE_SIDE, height: TILE_SIDE };

/** How wide the grid is without a box. */
export const mediaAlbumWidth = (count: number) =>
  count === 1 ? config.mediaPreviewSize : BLOCK_WIDTH;

export interface MediaGridProps {
  items: readonly MediaItem[];
  /** Of a single item. */
  singleBox?: MediaBox | null;
  /** It reaches the edges of its bubble, which has the corners. */
  flush?: boolean;
  onLongPress?: () => void;
}

/** The photos and videos of a message. */
export const MediaGrid = memo(function MediaGrid({
  items,
  singleBox,
  flush,
  onLongPress,
}: MediaGridProps) {
  const common = { flush, onLongPress };
  if (items.length === 1) {
    const side = config.mediaPreviewSize;
    const { width, height } = singleBox ?? { width: side, height: side };
    const fit = singleBox && !singleBox.usedFallbackRatio ? singleBox.fit : 'cover';
    return <Media item={items[0]} size={{ width, height }} fit={fit} {...common} />;
  }
  if (!items.length) return null;
  return (
    <View style={styles.tiles}>
      {items.map((item, index) => (
        <Media key={index} item={item} size={TILE} {...common} />
      ))}
    </View>
  );
});

interface MediaProps extends Pick<MediaGridProps, 'flush' | 'onLongPress'> {
  item: MediaItem;
  size: Size;
  fit?: 'cover' | 'contain';
}

const Media = ({ item, ...cell }: MediaProps) =>
  item.type === 'image' ? (
    <MessageImage uri={item.url} {...cell} />
  ) : (
    <MessageVideo posterUri={item.imageUrl} {...cell} />
  );

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP, width: BLOCK_WIDTH },
});
