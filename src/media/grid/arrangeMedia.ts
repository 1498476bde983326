import { config } from '@/lib/config';
import type { Rect, Size } from '@/lib/geometry';

import { type MediaItem, nameOfMedia } from '../mediaItem';
import type { MediaGroupLayout } from './album/albumLayout';
import type { MediaBox } from './mediaLayout';

const BLOCK_WIDTH = 240;
const GAP = 2;

interface MediaCellPlace extends Rect {
  /** The item's place in the list. */
  index: number;
}

interface Arrangement extends Size {
  kind: 'single' | 'album' | 'tiles';
  cells: MediaCellPlace[];
  fit: 'cover' | 'contain';
}

interface Boxes {
  /** Of a single item. */
  singleBox?: MediaBox | null;
  /** Of several. */
  groupBox?: MediaGroupLayout | null;
  /** Without a box it gets no wider. */
  maxWidth?: number;
}

/** How wide the grid is without a box. */
export const mediaAlbumWidth = (count: number) =>
  count === 1 ? config.mediaPreviewSize : BLOCK_WIDTH;

const single = (side: number, box?: MediaBox | null): Arrangement => {
  const { width, height } = box ?? { width: side, height: side };
  const fit = box && !box.usedFallbackRatio ? box.fit : 'cover';
  return { kind: 'single', width, height, fit, cells: [{ index: 0, x: 0, y: 0, width, height }] };
};

/** On whole pixels, so that all seams look alike. */
const album = ({ width, height, cells }: MediaGroupLayout): Arrangement => ({
  kind: 'album',
  width: Math.round(width),
  height: Math.round(height),
  fit: 'cover',
  cells: cells.map((cell) => {
    const [x, y] = [Math.round(cell.x), Math.round(cell.y)];
    return {
      index: cell.index,
      x,
      y,
      width: Math.round(cell.x + cell.width) - x,
      height: Math.round(cell.y + cell.height) - y,
    };
  }),
});

/** Two squares in each row. */
const tiles = (count: number, width: number): Arrangement => {
  const side = Math.floor((width - GAP) / 2);
  const rows = Math.ceil(count / 2);
  return {
    kind: 'tiles',
    width,
    height: rows * (side + GAP) - GAP,
    fit: 'cover',
    cells: Array.from({ length: count }, (_, index) => ({
      index,
      x: (index % 2) * (side + GAP),
      y: Math.floor(index / 2) * (side + GAP),
      width: side,
      height: side,
    })),
  };
};

/** Where each photo and video stands. */
export const arrangeMedia = (
  items: readonly MediaItem[],
  { singleBox, groupBox, maxWidth = Infinity }: Boxes,
): Arrangement => {
  const width = Math.min(mediaAlbumWidth(items.length), maxWidth);
  if (items.length === 1) return single(width, singleBox);
  return groupBox ? album(groupBox) : tiles(items.length, width);
};

/** A cell moves with its picture when a neighbour is taken out. The same picture may be there twice. */
export const cellKeys = (items: readonly MediaItem[]) => {
  const seen = new Map<string, number>();
  return items.map((item) => {
    const name = nameOfMedia(item);
    const times = (seen.get(name) ?? 0) + 1;
    seen.set(name, times);
    return `${name} ${times}`;
  });
};
