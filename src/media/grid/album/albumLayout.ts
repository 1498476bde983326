import type { Size } from '@/lib/geometry';
import { clamp, isPositiveFinite } from '@/lib/numbers';

interface Bounds {
  min: number;
  max: number;
}

/** Lengths in px. */
const MEDIA_GROUP_CONFIG = {
  maxItems: 10,
  gap: 2,
  minCellWidth: 72,
  minCellHeight: 72,
  minRowHeight: 90,
  maxRowHeight: 240,
  /** How much of a row's width one of its cells gets. */
  twoItemShare: { min: 0.35, max: 0.65 },
  threeItemShare: { min: 0.25, max: 0.5 },
  /** What speaks against an album, by px; `firstItem` once. */
  weights: { smallCell: 0.05, height: 0.02, imbalance: 0.005, firstItem: 1.5 },
};

/** The rows that are tried for so many items; of equally good ones the first is taken. */
const MEDIA_GROUP_VARIANTS: Record<number, number[][]> = {
  5: [
    [2, 3],
    [1, 2, 2],
  ],
  6: [
    [3, 3],
    [2, 2, 2],
  ],
  7: [
    [3, 2, 2],
    [2, 3, 2],
    [2, 2, 3],
  ],
  8: [
    [2, 3, 3],
    [3, 3, 2],
    [3, 2, 3],
  ],
  9: [
    [3, 3, 3],
    [2, 2, 2, 3],
  ],
  10: [
    [2, 3, 3, 2],
    [3, 3, 2, 2],
    [2, 2, 3, 3],
  ],
};

export interface AlbumItem extends Partial<Size> {
  type: string;
}

interface MediaGroupCell extends Size {
  /** The item's place in the list. */
  index: number;
  x: number;
  y: number;
  row: number;
  column: number;
  /** 0: nothing is cut off. */
  cropScore: number;
}

export interface MediaGroupLayout extends Size {
  rows: number;
  cells: MediaGroupCell[];
  /** "side": one tall cell beside a stack; "fallback": all cells alike. */
  kind: 'rows' | 'side' | 'fallback';
  /** Items in each row. */
  variant: number[];
}

type Config = typeof MEDIA_GROUP_CONFIG;

/** What an album is made of and the room that it has. */
interface Album {
  ratios: number[];
  width: number;
  maxHeight: number;
  config: Config;
}

const sum = (values: number[]) => values.reduce((all, value) => all + value, 0);

const atLeast = (min: number, value: number) =>
  Number.isFinite(value) ? Math.max(min, value) : min;

const VIDEO_RATIO = 16 / 9;

/** Width by height; a guess where the size isn't known. */
const getSafeRatio = ({ type, width, height }: AlbumItem) => {
  if (isPositiveFinite(width) && isPositiveFinite(height)) return width / height;
  return type === 'video' ? VIDEO_RATIO : 1;
};

const getOrientation = (ratio: number) =>
  ratio >= 1.25 ? 'landscape' : ratio <= 0.8 ? 'portrait' : 'square';

const cropScore = (ratio: number, { width, height }: Size) =>
  Math.abs(Math.log(ratio / (width / height)));

/** What a clamped share gains or loses the others make up for. */
const clampShares = (natural: number[], bounds: Bounds) => {
  const isWithin = (share: number) => share >= bounds.min - 1e-9 && share <= bounds.max + 1e-9;
  let shares = natural;
  for (let pass = 0; pass < 3; pass++) {
    const clamped = shares.map((share) => clamp(share, bounds.min, bounds.max));
    const isFree = clamped.map((share, i) => share === shares[i]);
    const free = sum(clamped.filter((_, i) => isFree[i]));
    const fixed = sum(clamped.filter((_, i) => !isFree[i]));
    shares = clamped;
    if (free <= 0) break;
    shares = clamped.map((share, i) => (isFree[i] ? (share * (1 - fixed)) / free : share));
    if (shares.every(isWithin)) break;
  }
  const all = sum(shares);
  return shares.map((share) => share / all);
};

/** Consecutive items: [2, 3] has the first two in its first row and the next three in the second. */
const variantRows = (variant: number[]) => {
  let next = 0;
  return variant.map((length) => Array.from({ length }, () => next++));
};

interface Row {
  indices: number[];
  height: number;
  widths: number[];
}

/** Puts the rows under each other. */
const stack = (rows: Row[], { ratios, width, config: { gap } }: Album) => {
  const cells: MediaGroupCell[] = [];
  let y = 0;
  rows.forEach(({ indices, widths, height }, row) => {
    let x = 0;
    indices.forEach((index, column) => {
      const size = { width: widths[column], height };
      cells.push({ index, x, y, ...size, row, column, cropScore: cropScore(ratios[index], size) });
      x += size.width + gap;
    });
    y += height + gap;
  });
  return { width, height: y - gap, rows: rows.length, cells };
};

const buildRow = (indices: number[], { ratios, width, config }: Album): Row => {
  const own = indices.map((index) => ratios[index]);
  const all = sum(own);
  const usable = width - config.gap * (indices.length - 1);
  const height = clamp(usable / all, config.minRowHeight, config.maxRowHeight);
  if (indices.length === 1) return { indices, height, widths: [usable] };
  const shares = clampShares(
    own.map((ratio) => ratio / all),
    indices.length === 2 ? config.twoItemShare : config.threeItemShare,
  );
  return { indices, height, widths: shares.map((share) => share * usable) };
};

const buildRowsLayout = (variant: number[], album: Album): MediaGroupLayout => {
  const rows = variantRows(variant).map((indices) => buildRow(indices, album));
  return { ...stack(rows, album), kind: 'rows', variant };
};

/** The first item beside all others. Null when those would become too low. */
const sideLayout = ({ ratios, width, config }: Album): MediaGroupLayout | null => {
  const { gap, minRowHeight, maxRowHeight, minCellHeight, twoItemShare: share } = config;
  const stacked = ratios.length - 1;
  const height = clamp((width * 0.5) / ratios[0], 2 * minRowHeight + gap, 2 * maxRowHeight);
  const cellHeight = (height - gap * (stacked - 1)) / stacked;
  if (cellHeight < minCellHeight) return null;

  const tallWidth = clamp((ratios[0] * height) / width, share.min, share.max) * (width - gap);
  const cells = ratios.map((ratio, index) => {
    const place =
      index === 0
        ? { x: 0, y: 0, width: tallWidth, height, row: 0, column: 0 }
        : {
            x: tallWidth + gap,
            y: (index - 1) * (cellHeight + gap),
            width: width - gap - tallWidth,
            height: cellHeight,
            row: index - 1,
            column: 1,
          };
    return { index, ...place, cropScore: cropScore(ratio, place) };
  });
  return { width, height, rows: stacked, cells, kind: 'side', variant: [1, stacked] };
};

/** For up to four items, by how the first one lies. */
const presetLayout = (album: Album): MediaGroupLayout => {
  const { ratios, width, config } = album;
  const orientations = ratios.map(getOrientation);
  const rows = (...variant: number[]) => buildRowsLayout(variant, album);
  const areAll = (orientation: string) => orientations.every((other) => other === orientation);
  const hasRoomForThree = (width - 2 * config.gap) / 3 >= config.minCellWidth;
  const [first] = orientations;

  if (ratios.length === 2) return areAll('landscape') ? rows(1, 1) : rows(2);
  const side = first === 'portrait' ? sideLayout(album) : null;
  if (side) return side;
  if (ratios.length === 3) return areAll('square') && hasRoomForThree ? rows(3) : rows(1, 2);
  return first === 'landscape' && hasRoomForThree ? rows(1, 3) : rows(2, 2);
};

/** Makes the album smaller until it fits. Null when its cells would become too small. */
const fitHeight = (
  layout: MediaGroupLayout,
  { maxHeight, config }: Album,
): MediaGroupLayout | null => {
  const scale = Math.min(1, maxHeight / layout.height);
  const scaled = ({ width, height }: Size) => ({ width: width * scale, height: height * scale });
  const cells = layout.cells.map((cell) => ({
    ...cell,
    ...scaled(cell),
    x: cell.x * scale,
    y: cell.y * scale,
  }));
  const isTooSmall = ({ width, height }: Size) =>
    width < config.minCellWidth || height < config.minCellHeight;
  return cells.some(isTooSmall) ? null : { ...layout, ...scaled(layout), cells };
};

/** Sums of the same numbers differ a little by their order; equally good albums must come out equal. */
const withoutNoise = (value: number) => Math.round(value * 1e6) / 1e6;

const layoutPenalty = ({ cells, height }: MediaGroupLayout, { maxHeight, config }: Album) => {
  const { weights, minCellWidth, minCellHeight } = config;
  const missing = (min: number, size: number) => Math.max(0, min - size);
  const rowHeights = cells.filter(({ column }) => column === 0).map((cell) => cell.height);
  const differences = rowHeights.slice(1).map((next, i) => Math.abs(next - rowHeights[i]));
  const areas = cells.map((cell) => cell.width * cell.height);
  const isFirstSmall = areas[0] < (0.7 * sum(areas)) / areas.length;
  return withoutNoise(
    sum(cells.map((cell) => cell.cropScore)) +
      weights.smallCell *
        sum(
          cells.map(
            (cell) => missing(minCellWidth, cell.width) + missing(minCellHeight, cell.height),
          ),
        ) +
      weights.height * Math.max(0, height - maxHeight) +
      weights.imbalance * sum(differences) +
      (isFirstSmall ? weights.firstItem : 0),
  );
};

const WIDE_ENOUGH_FOR_THREE = 360;

/** Where nothing else fits: equal cells, the last row shared by what is left. */
const fallbackLayout = (album: Album): MediaGroupLayout => {
  const { ratios, width, maxHeight, config } = album;
  const { gap, minCellHeight, maxRowHeight } = config;
  const columns = width >= WIDE_ENOUGH_FOR_THREE ? 3 : 2;
  const shared = (count: number) => (width - gap * (count - 1)) / count;
  const count = Math.ceil(ratios.length / columns);
  const height = Math.min(
    clamp(shared(columns), minCellHeight, maxRowHeight),
    (maxHeight - gap * (count - 1)) / count,
  );
  const lengths = Array.from({ length: count }, (_, row) =>
    Math.min(columns, ratios.length - row * columns),
  );
  const rows = variantRows(lengths).map((indices) => ({
    indices,
    height,
    widths: indices.map(() => shared(indices.length)),
  }));
  return { ...stack(rows, album), kind: 'fallback', variant: [-1] };
};

/** The mosaic of two and more photos and videos. */
export const calculateMediaGroupLayout = (
  items: readonly AlbumItem[],
  availableWidth: number,
  maxHeight: number,
  config = MEDIA_GROUP_CONFIG,
): MediaGroupLayout => {
  if (items.length < 2) throw new Error('Invalid media group size');
  const album = {
    ratios: items.map(getSafeRatio),
    width: atLeast(2 * config.minCellWidth + config.gap, availableWidth),
    maxHeight: atLeast(config.minCellHeight, maxHeight),
    config,
  };
  if (items.length > config.maxItems) return fallbackLayout(album);
  if (items.length <= 4) return fitHeight(presetLayout(album), album) ?? fallbackLayout(album);

  const ranked = MEDIA_GROUP_VARIANTS[items.length]
    .map((variant) => buildRowsLayout(variant, album))
    .map((layout) => ({ layout, penalty: layoutPenalty(layout, album) }))
    .sort((a, b) => a.penalty - b.penalty);
  for (const { layout } of ranked) {
    const fitting = fitHeight(layout, album);
    if (fitting) return fitting;
  }
  return fallbackLayout(album);
};

/** The time may stand on the last photo. */
export const lastCellFillsMetaCorner = (
  { width, height, cells }: MediaGroupLayout,
  minWidth: number,
) => {
  const last = cells.find(({ index }) => index === cells.length - 1);
  return (
    last !== undefined &&
    Math.abs(last.x + last.width - width) <= 1 &&
    Math.abs(last.y + last.height - height) <= 1 &&
    last.width >= minWidth
  );
};
