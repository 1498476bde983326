/** Between the tiles, and around all of them. */
export const GAP = 3;
const LEAST_COLUMNS = 3;
const COMFORTABLE_TILE = 144;

/** The camera is as high as two tiles, and has the first photos beside it. */
const FIRST_ROWS = 2;

export interface Grid {
  columns: number;
  tile: number;
}

export const gridIn = (width: number): Grid => {
  const columns = Math.max(LEAST_COLUMNS, Math.floor(width / COMFORTABLE_TILE));
  return { columns, tile: Math.floor((width - GAP * (columns + 1)) / columns) };
};

export const besideCamera = ({ columns }: Grid) => FIRST_ROWS * (columns - 1);

/** Where a row of the list lies; the first one holds the camera. */
export const placeOfRow = ({ tile }: Grid, index: number) => {
  const row = tile + GAP;
  const first = GAP + FIRST_ROWS * row;
  return index ? { offset: first + (index - 1) * row, length: row } : { offset: 0, length: first };
};

export interface Row<T> {
  key: string;
  assets: readonly T[];
}

export const rowsOf = <T>(assets: readonly T[], grid: Grid): Row<T>[] => {
  const rows = [{ key: '0', assets: assets.slice(0, besideCamera(grid)) }];
  for (let i = besideCamera(grid); i < assets.length; i += grid.columns) {
    rows.push({ key: String(rows.length), assets: assets.slice(i, i + grid.columns) });
  }
  return rows;
};
