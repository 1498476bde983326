/*
 * Pins down the album layouts by their exact sizes. Each case of the table goes through `draw`,
 * which squeezes a layout into three short strings: its rows or its kind, its cell sizes and its
 * total size. The last test checks separately when the final cell leaves room for the time.
 */
import { calculateMediaGroupLayout, lastCellFillsMetaCorner, type AlbumItem } from './albumLayout';

const photo = (width: number, height: number) => ({ type: 'image', width, height });
const wide = photo(1600, 900);
const tall = photo(900, 1600);
const square = photo(500, 500);
const video = { type: 'video' };
const times = (count: number, item: AlbumItem) => Array<AlbumItem>(count).fill(item);

/** Each cell as "width×height", row by row. */
const draw = (items: AlbumItem[], width: number, maxHeight = 496) => {
  // An `undefined` height in the table becomes 496 by the default; NaN doesn't, and so reaches the
  // layout.
  const layout = calculateMediaGroupLayout(items, width, maxHeight);
  // The Set below keeps each size once, in order of appearance: two cells of 300×168.75 are
  // written as one.
  const cells = layout.cells.map((cell) => [cell.width, cell.height].map(rounded).join('×'));
  return {
    rows: layout.kind === 'rows' ? layout.variant.join() : layout.kind,
    cells: [...new Set(cells)].join(' '),
    size: [layout.width, layout.height].map(rounded).join('×'),
  };
};

const rounded = (value: number) => Math.round(value * 100) / 100;

// After the name come the items, width, height limit, and the expected rows, cells and size. Ten
// squares: rows of 149, 149, 98.67 and 98.67 with three gaps of 2 make 501.33, so all is scaled by
// 496 / 501.33 and the width drops from 300 to 296.81.
test.each<[string, AlbumItem[], number, number | undefined, string, string, string]>([
  ['two wide', times(2, wide), 300, undefined, '1,1', '300×168.75', '300×339.5'],
  ['one of each', [wide, tall], 300, undefined, '2', '193.7×127.34 104.3×127.34', '300×127.34'],
  [
    'a panorama leaves its neighbour some room',
    [photo(5000, 1000), tall],
    305.86,
    undefined,
    '2',
    '197.51×90 106.35×90',
    '305.86×90',
  ],
  [
    'a tall one first',
    [tall, wide, square],
    300,
    undefined,
    'side',
    '149×266.67 149×132.33',
    '300×266.67',
  ],
  ['three squares', times(3, square), 300, undefined, '3', '98.67×98.67', '300×98.67'],
  ['the same on little room', times(3, square), 200, undefined, '1,2', '200×200 99×99', '200×301'],
  ['four wide', times(4, wide), 300, undefined, '1,3', '300×168.75 98.67×90', '300×260.75'],
  ['four tall without height', times(4, tall), 300, 150, 'fallback', '149×74', '300×150'],
  ['six squares', times(6, square), 305.86, undefined, '3,3', '100.62×100.62', '305.86×203.24'],
  [
    'six alike: of equally good rows the first',
    times(6, photo(4000, 3000)),
    389,
    undefined,
    '3,3',
    '128.33×96.25',
    '389×194.5',
  ],
  [
    'five with videos of unknown size',
    [video, square, video, square, square],
    305.86,
    undefined,
    '2,3',
    '194.47×109.39 109.39×109.39 142.05×90 79.9×90',
    '305.86×201.39',
  ],
  [
    'ten squares are a little too high',
    times(10, square),
    300,
    undefined,
    '2,2,3,3',
    '147.41×147.41 97.62×97.62',
    '296.81×496',
  ],
  ['eleven', times(11, square), 300, undefined, 'fallback', '149×81 300×81', '300×496'],
  ['twelve', times(12, square), 400, undefined, 'fallback', '132×122.5', '400×496'],
  ['no room known', times(2, square), NaN, NaN, 'fallback', '72×72', '146×72'],
])('%s', (_, items, width, maxHeight, rows, cells, size) => {
  expect(draw(items, width, maxHeight)).toEqual({ rows, cells, size });
});

test('the time may stand on a last photo that is wide enough and ends in the corner', () => {
  const hasRoom = (items: AlbumItem[]) =>
    lastCellFillsMetaCorner(calculateMediaGroupLayout(items, 300, 496), 120);
  // At least 120 wide is asked for. The last cell of two wide ones has 300, that of four only
  // 98.67; the eleventh square is alone in its row and gets all 300.
  expect([times(2, wide), times(4, wide), times(11, square)].map(hasRoom)).toEqual([
    true,
    false,
    true,
  ]);
});
