/** How much of a participant a tile of this width can show. */
export type TileSize = 'strip' | 'grid' | 'main';

const LEAST_GRID_WIDTH = 160;
const MOST_GRID_WIDTH = 320;

export const resolveTileSize = (width: number): TileSize => {
  if (!Number.isFinite(width) || width < LEAST_GRID_WIDTH) return 'strip';
  return width > MOST_GRID_WIDTH ? 'main' : 'grid';
};
