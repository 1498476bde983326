/** Where the tiles of one page of a group call stand. */
import type { Point, Size } from '@/lib/geometry';

export interface CallLayoutConfig {
  gap: number;
  minTileWidth: number;
  minTileHeight: number;
  /** Width over height of the picture by whose size arrangements are compared. */
  aspect: number;
  maxTiles: number;
  compositions: 'phone' | 'desktop';
}

interface Box {
  width: number;
  height: number;
  count: number;
}

type CallTileRect = Point & Size;

export interface CallLayout {
  /** As many as a full page holds, in reading order. */
  tiles: CallTileRect[];
  /** Tiles in each row, from the top. */
  perRow: number[];
  pageSize: number;
  paged: boolean;
}

interface LayoutCandidate {
  perRow: number[];
  tileHeight: number;
  widthPerRow: number[];
  score: number;
}

export const CALL_LAYOUT_COMPACT: CallLayoutConfig = {
  gap: 8,
  minTileWidth: 150,
  minTileHeight: 84,
  aspect: 16 / 9,
  maxTiles: 4,
  compositions: 'phone',
};

export const CALL_LAYOUT_EXPANDED: CallLayoutConfig = {
  gap: 8,
  minTileWidth: 220,
  minTileHeight: 124,
  aspect: 16 / 9,
  maxTiles: 16,
  compositions: 'desktop',
};

const EMPTY: CallLayout = { tiles: [], perRow: [], pageSize: 0, paged: false };

/** The area of the largest picture of this aspect that fits. */
const inscribedArea = (width: number, height: number, aspect: number) => {
  if (width <= 0 || height <= 0) return 0;
  return width / height > aspect ? height * aspect * height : width * (width / aspect);
};

/** Every row spans the whole width. Null when a tile would be too small. */
const candidateFromPerRow = (
  perRow: number[],
  { width, height }: Box,
  { gap, minTileWidth, minTileHeight, aspect }: CallLayoutConfig,
): LayoutCandidate | null => {
  const rows = perRow.length;
  const tileHeight = (height - gap * (rows - 1)) / rows;
  const widthPerRow = perRow.map((tiles) => (width - gap * (tiles - 1)) / tiles);
  if (tileHeight < minTileHeight || widthPerRow.some((each) => each < minTileWidth)) return null;
  const score = perRow.reduce(
    (sum, tiles, row) => sum + tiles * inscribedArea(widthPerRow[row], tileHeight, aspect),
    0,
  );
  return { perRow, tileHeight, widthPerRow, score };
};

/** Small pages look best in arrangements that no score would find. */
const fixedPerRow = (size: number, isPortrait: boolean, kind: CallLayoutConfig['compositions']) => {
  if (size === 1) return [1];
  if (size === 4) return [2, 2];
  if (size === 3) return isPortrait || kind === 'desktop' ? [1, 2] : [3];
  if (size === 2 && kind === 'phone') return isPortrait ? [1, 1] : [2];
  return null;
};

/** The fuller rows stand at the bottom. */
const evenRows = (size: number, rows: number) => {
  const base = Math.floor(size / rows);
  return Array.from({ length: rows }, (_, row) => base + (row >= rows - (size % rows) ? 1 : 0));
};

const bestCandidate = (size: number, box: Box, config: CallLayoutConfig) => {
  const fixed = fixedPerRow(size, box.height >= box.width, config.compositions);
  if (fixed) return candidateFromPerRow(fixed, box, config);
  let best: LayoutCandidate | null = null;
  for (let rows = 1; rows <= size; rows++) {
    const candidate = candidateFromPerRow(evenRows(size, rows), box, config);
    if (candidate && candidate.score > (best?.score ?? -1)) best = candidate;
  }
  return best;
};

const placeTiles = ({ perRow, tileHeight, widthPerRow }: LayoutCandidate, gap: number) => {
  const tiles: CallTileRect[] = [];
  perRow.forEach((count, row) => {
    const width = widthPerRow[row];
    for (let column = 0; column < count; column++) {
      const x = column * (width + gap);
      const y = row * (tileHeight + gap);
      tiles.push({ x, y, width, height: tileHeight });
    }
  });
  return tiles;
};

const side = (length: number) => (Number.isFinite(length) ? Math.max(0, length) : 0);

export const computeCallLayout = (given: Box, config: CallLayoutConfig): CallLayout => {
  const box = {
    width: side(given.width),
    height: side(given.height),
    count: Math.floor(side(given.count)),
  };
  const { width, height, count } = box;
  if (!width || !height || !count) return EMPTY;

  for (let pageSize = Math.min(count, config.maxTiles); pageSize > 0; pageSize--) {
    const best = bestCandidate(pageSize, box, config);
    if (best) {
      const tiles = placeTiles(best, config.gap);
      return { tiles, perRow: best.perRow, pageSize, paged: count > pageSize };
    }
  }
  const whole = { x: 0, y: 0, width, height };
  return { tiles: [whole], perRow: [1], pageSize: 1, paged: count > 1 };
};
