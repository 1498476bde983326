/** Which share of every pixel a shape covers: exact at its edges, or blurred. */
import type { Path } from './shapes';

interface Region {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface Mask extends Region {
  /** How many pixels one cell of the mask spans in each direction. */
  step: number;
  columns: number;
  rows: number;
  cells: Float32Array;
}

/** The whole pixels that the outlines touch, with `margin` around them, as far as it can show. */
export function regionOf(
  outlines: Path,
  margin: number,
  width: number,
  height: number,
): Region | null {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  for (const outline of outlines) {
    for (let i = 0; i < outline.length; i += 2) {
      left = Math.min(left, outline[i]);
      right = Math.max(right, outline[i]);
      top = Math.min(top, outline[i + 1]);
      bottom = Math.max(bottom, outline[i + 1]);
    }
  }
  const x = Math.floor(Math.max(-margin, left - margin));
  const y = Math.floor(Math.max(-margin, top - margin));
  const region = {
    x,
    y,
    width: Math.ceil(Math.min(width + margin, right + margin)) - x,
    height: Math.ceil(Math.min(height + margin, bottom + margin)) - y,
  };
  // What ends within the margin beside the picture would have no cells in it.
  const isSeen = x < width && y < height && x + region.width > 0 && y + region.height > 0;
  return isSeen && region.width > 0 && region.height > 0 ? region : null;
}

/** How much of each cell the outlines cover, from 0 to 1. */
export function sharpMask(outlines: Path, region: Region, step = 1): Mask {
  const columns = Math.ceil(region.width / step);
  const rows = Math.ceil(region.height / step);
  const cells = new Float32Array(columns * rows);
  for (const outline of outlines) {
    let x = (outline[outline.length - 2] - region.x) / step;
    let y = (outline[outline.length - 1] - region.y) / step;
    for (let i = 0; i < outline.length; i += 2) {
      const nextX = (outline[i] - region.x) / step;
      const nextY = (outline[i + 1] - region.y) / step;
      addEdge(cells, columns, rows, x, y, nextX, nextY);
      x = nextX;
      y = nextY;
    }
  }
  for (let row = 0; row < rows; row++) sumUp(cells, row * columns, columns);
  return { ...region, step, columns, rows, cells };
}

function sumUp(cells: Float32Array, start: number, count: number) {
  let sum = 0;
  for (let i = start; i < start + count; i++) {
    sum += cells[i];
    cells[i] = Math.min(1, Math.abs(sum));
  }
}

/**
 * Notes what an edge changes in each row: the area to its right, as differences between neighbours,
 * so that one running sum over the row afterwards gives every cell's exact cover.
 */
function addEdge(
  cells: Float32Array,
  width: number,
  height: number,
  fromX: number,
  fromY: number,
  toX: number,
  toY: number,
) {
  if (fromY === toY) return;
  const direction = fromY < toY ? 1 : -1;
  const [topX, topY, bottomY] = direction === 1 ? [fromX, fromY, toY] : [toX, toY, fromY];
  const slope = (toX - fromX) / (toY - fromY);
  const lastRow = Math.min(height, Math.ceil(bottomY));
  for (let row = Math.max(0, Math.floor(topY)); row < lastRow; row++) {
    const start = Math.max(row, topY);
    const end = Math.min(row + 1, bottomY);
    const area = (end - start) * direction;
    const x1 = Math.min(width, Math.max(0, topX + (start - topY) * slope));
    const x2 = Math.min(width, Math.max(0, topX + (end - topY) * slope));
    const [left, right] = x1 < x2 ? [x1, x2] : [x2, x1];
    const first = Math.floor(left);
    const last = Math.ceil(right);
    if (first >= width) continue;
    const cell = row * width + first;
    if (last <= first + 1) {
      const middle = (left + right) / 2 - first;
      cells[cell] += area * (1 - middle);
      if (first + 1 < width) cells[cell + 1] += area * middle;
      continue;
    }
    // A flat edge crosses several cells of the row; each is covered by what lies right of the edge.
    let before = 0;
    let passed = 0;
    for (let x = first; x <= last && x < width; x++) {
      const reached = Math.min(x + 1, right) - left;
      const passedNow = (reached * reached) / (2 * (right - left)) + Math.max(0, x + 1 - right);
      const covered = passedNow - passed;
      cells[row * width + x] += area * (covered - before);
      before = covered;
      passed = passedNow;
    }
  }
}

/** A wide blur shows no detail, so it is worked out on coarse cells. */
export function softMask(outlines: Path, region: Region, reach: number): Mask {
  const step = Math.max(1, Math.floor(reach / 6));
  const mask = sharpMask(outlines, region, step);
  boxBlur(mask.cells, mask.columns, mask.rows, Math.max(1, Math.round(reach / step / 2)), false);
  return mask;
}

/** The cover of one row of pixels from `left` to `right`, read softly between the cells. */
export function readRow(mask: Mask, y: number, left: number, right: number, row: Float32Array) {
  const { cells, step, columns, rows } = mask;
  const place = Math.min(rows - 1.001, Math.max(0, (y - mask.y + 0.5) / step - 0.5));
  const upper = Math.floor(place) * columns;
  const down = place - Math.floor(place);
  for (let x = left; x < right; x++) {
    const across = Math.min(columns - 1.001, Math.max(0, (x - mask.x + 0.5) / step - 0.5));
    const column = Math.floor(across);
    const i = upper + column;
    const top = cells[i] + (cells[i + 1] - cells[i]) * (across - column);
    const j = i + columns;
    const bottom = cells[j] + (cells[j + 1] - cells[j]) * (across - column);
    row[x - left] = top + (bottom - top) * down;
  }
}

/** Two passes each way, which looks soft where one pass looks square. */
export function boxBlur(
  cells: Float32Array,
  width: number,
  height: number,
  radius: number,
  edgesGoOn: boolean,
) {
  if (radius < 1) return;
  const line = new Float32Array(Math.max(width, height) + radius * 2 + 1);
  for (let pass = 0; pass < 2; pass++) {
    for (let y = 0; y < height; y++) blurLine(cells, y * width, 1, width, line, radius, edgesGoOn);
    for (let x = 0; x < width; x++) blurLine(cells, x, width, height, line, radius, edgesGoOn);
  }
}

function blurLine(
  cells: Float32Array,
  start: number,
  step: number,
  length: number,
  line: Float32Array,
  radius: number,
  edgesGoOn: boolean,
) {
  line.fill(edgesGoOn ? cells[start] : 0, 0, radius);
  for (let i = 0; i < length; i++) line[radius + i] = cells[start + i * step];
  line.fill(edgesGoOn ? line[radius + length - 1] : 0, radius + length, length + radius * 2 + 1);
  const window = radius * 2 + 1;
  let sum = 0;
  for (let i = 0; i < window; i++) sum += line[i];
  for (let i = 0; i < length; i++) {
    cells[start + i * step] = sum / window;
    sum += line[i + window] - line[i];
  }
}
