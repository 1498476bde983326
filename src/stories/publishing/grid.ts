/** Between the tiles, which reach from edge to edge. */
export const GAP = 2;
const LEAST_COLUMNS = 3;
const COMFORTABLE_TILE = 144;

export const gridIn = (width: number) => {
  // 800 gives 5 columns; 390 would give 2 and is raised to 3.
  const columns = Math.max(LEAST_COLUMNS, Math.floor(width / COMFORTABLE_TILE));
  // Rounded down so that a row never exceeds the width: (800 - 8) / 5 becomes 158.
  return { columns, tile: Math.floor((width - GAP * (columns - 1)) / columns) };
};

export const rowsOf = <T>(items: readonly T[], columns: number) =>
  Array.from({ length: Math.ceil(items.length / columns) }, (_, row) =>
    items.slice(row * columns, (row + 1) * columns),
  );
