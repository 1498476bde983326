/*
 * Checks the tile arithmetic of `computeCallLayout` with both configurations. Tables pin exact
 * rows and sizes, first for small pages with fixed arrangements and then for larger ones chosen by
 * score. The last test sweeps many counts and stages for rules that must hold whatever arrangement
 * wins.
 */
import { expect, it } from 'vitest';

import { CALL_LAYOUT_COMPACT, CALL_LAYOUT_EXPANDED, computeCallLayout } from './layout';

const phone = CALL_LAYOUT_COMPACT;
const tablet = CALL_LAYOUT_EXPANDED;

// Columns: configuration, width, height, people, tiles per row, paged, tile widths, tile height.
// Three on a phone get (390 - 8) / 2 = 191 for each of the lower two, and (700 - 8) / 2 = 346 in
// height.
it.each([
  ['three on a phone', phone, 390, 700, 3, [1, 2], false, [390, 191, 191], 346],
  ['more than a phone shows', phone, 390, 700, 6, [2, 2], true, [191, 191, 191, 191], 346],
  ['two on a phone on its side', phone, 800, 360, 2, [2], false, [396, 396], 360],
  ['two on a square', phone, 400, 400, 2, [1, 1], false, [400, 400], 196],
  ['a phone too narrow for two in a row', phone, 280, 500, 4, [1, 1], true, [280, 280], 246],
  ['less room than for one tile', phone, 140, 80, 3, [1], true, [140], 80],
  ['tiles of just the least size', phone, 308, 176, 4, [2, 2], false, [150, 150, 150, 150], 84],
  ['half a person', phone, 390, 700, 1.7, [1], false, [390], 700],
  ['two on a tablet', tablet, 1200, 800, 2, [1, 1], false, [1200, 1200], 396],
  ['three on a tablet', tablet, 1200, 800, 3, [1, 2], false, [1200, 596, 596], 396],
])('%s', (_, config, width, height, count, perRow, paged, widths, tileHeight) => {
  const layout = computeCallLayout({ width, height, count }, config);
  expect(layout).toMatchObject({ perRow, paged, pageSize: widths.length });
  expect(layout.tiles.map((tile) => tile.width)).toEqual(widths);
  for (const tile of layout.tiles) expect(tile.height).toBe(tileHeight);
});

// Seven on 1200 × 800 score about 748,000 in three rows; the next best, four rows, reaches about
// 468,000.
it.each([
  [1200, 800, 7, [2, 2, 3], false],
  [1280, 720, 20, [4, 4, 4, 4], true],
  [900, 600, 16, [3, 3, 3, 3], true],
])(
  'a tablet of %i × %i gives %i people the largest pictures',
  (width, height, count, perRow, paged) =>
    expect(computeCallLayout({ width, height, count }, tablet)).toMatchObject({ perRow, paged }),
);

// Unusable numbers count as 0 and give no tiles, unlike a stage that is merely too small, which
// gets one tile over all of it.
it.each([
  [0, 700, 3],
  [390, NaN, 3],
  [390, 700, -1],
  [390, 700, Infinity],
])('nothing fits into %d × %d for %d', (width, height, count) =>
  expect(computeCallLayout({ width, height, count }, phone).tiles).toEqual([]),
);

it('tiles never overlap and never leave the stage', () => {
  for (const config of [phone, tablet]) {
    for (let count = 1; count <= 20; count++) {
      for (const [width, height] of [
        [396, 640],
        [840, 230],
        [1264, 620],
        [984, 960],
      ]) {
        const { tiles } = computeCallLayout({ width, height, count }, config);
        for (const [index, tile] of tiles.entries()) {
          // The slack absorbs rounding from dividing the width and height.
          expect(tile.x + tile.width).toBeLessThanOrEqual(width + 0.001);
          expect(tile.y + tile.height).toBeLessThanOrEqual(height + 0.001);
          // Reading order makes the following tile enough to compare with: it stands a gap to the
          // right or a gap below. The last tile has none.
          const next = tiles[index + 1];
          const isRightOf = next?.x >= tile.x + tile.width + config.gap - 0.001;
          const isBelow = next?.y >= tile.y + tile.height + config.gap - 0.001;
          expect(!next || isRightOf || isBelow).toBe(true);
        }
      }
    }
  }
});
