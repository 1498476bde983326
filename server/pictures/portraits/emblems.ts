/** Pictures of groups, channels and bots: one plain sign on a coloured ground. */
import type { Canvas } from '../drawing/canvas';
import { type Color, darker, lighter } from '../drawing/colors';
import { randomFrom } from '../drawing/random';
import { blob, box, ellipse, shape, stroke, without } from '../drawing/shapes';

const cream = '#fffaf0';

/** Each draws on a field of 100 by 100, clear of the corners, which are cut off. */
const signs = {
  home(canvas: Canvas) {
    // The chimney goes first, so that its foot at y 42 disappears under the roof line, which
    // passes x 69 at about y 41.8 and is six wide.
    canvas.fill(box(62, 26, 7, 16, 1.5), '#d96b57');
    canvas.fill(
      shape('M 28 46 L 28 73 C 28 75 29 76 31 76 L 69 76 C 71 76 72 75 72 73 L 72 46 L 50 28 Z'),
      cream,
    );
    canvas.fill(stroke([[22, 49, 50, 26.5, 78, 49]], 6), '#d96b57');
    canvas.fill(
      shape(
        'M 50 69 C 41 62 37 57.6 37 52.6 C 37 45.6 46.4 44 50 50 C 53.6 44 63 45.6 63 52.6 C 63 57.6 59 62 50 69 Z',
      ),
      '#ef5f6c',
    );
  },
  mountains(canvas: Canvas) {
    canvas.fill(ellipse(66, 33, 8.5), '#ffe08a');
    canvas.fill(shape('M 4 82 L 38 30 L 70 82 Z'), '#f4f7ff');
    canvas.fill(shape('M 4 82 L 38 30 L 42.6 37.4 L 36 47 L 40 56 L 30 82 Z'), '#cfdcf6');
    canvas.fill(shape('M 40 82 L 66 47 L 98 82 Z'), '#8fb3ea');
    canvas.fill(shape('M 57.4 58.4 L 66 47 L 76 58 L 70.4 56 L 66 61 L 62 56.4 Z'), '#ffffff');
    // The ground starts at y 74 and covers the feet of both mountains, which reach down to 82.
    canvas.fill(box(0, 74, 100, 26), '#3f7d62');
    canvas.fill(shape('M 34 84 L 48 62 L 62 84 Z'), '#ff9b4a');
    canvas.fill(shape('M 43.6 84 L 48 69 L 52.4 84 Z'), '#8c3f21');
  },
  leaf(canvas: Canvas) {
    // The left edge from the bottom tip up to the top, left open on purpose: the first use goes on
    // down the right edge, the second closes it straight along the middle for the lighter half.
    const half =
      'M 50 80 C 47 70 34 70 29 62 C 24 54 30 50 26 44 C 34 45 36 40 37 33 C 42 36 47 32 50 22';
    canvas.fill(
      shape(
        `${half} C 53 32 58 36 63 33 C 64 40 66 45 74 44 C 70 50 76 54 71 62 C 66 70 53 70 50 80 Z`,
      ),
      cream,
    );
    canvas.fill(shape(`${half} Z`), '#d8f3dd');
    // Each M begins a line of its own; stroke outlines them one by one, and where they overlap at
    // the stem they join.
    canvas.fill(
      stroke(
        shape('M 50 86 L 50 34 M 50 66 L 35 58 M 50 66 L 65 58 M 50 52 L 40 44 M 50 52 L 60 44'),
        2.4,
      ),
      '#2f9e63',
    );
  },
  pot(canvas: Canvas) {
    canvas.fill(stroke(shape('M 50 60 C 50 46 49 40 50 30'), 3), '#bff0c8');
    canvas.fill(shape('M 50 50 C 36 52 27 44 26 31 C 40 30 49 37 50 50 Z'), '#d9f7dc');
    canvas.fill(shape('M 50 42 C 50 30 58 21 72 21 C 73 34 64 43 50 42 Z'), '#a5e6b4');
    canvas.fill(
      shape(
        'M 33 62 L 67 62 L 63 81 C 62.6 82.6 61.6 83 60 83 L 40 83 C 38.4 83 37.4 82.6 37 81 Z',
      ),
      '#ff9a62',
    );
    // The rim spans y 56 to 65 and comes last, hiding the end of the stem at 60 and the top edge
    // of the pot at 62.
    canvas.fill(box(30, 56, 40, 9, 2.5), '#ffb685');
  },
  path(canvas: Canvas) {
    canvas.fill(ellipse(50, 36, 13), '#ffe3a1');
    // The points at -10 and 110 push the sides and bottom of the closed curve out of the field, so
    // that just the line of hills shows.
    canvas.fill(blob([0, 56, 25, 46, 52, 54, 78, 45, 104, 56, 110, 110, -10, 110]), '#2f7a63');
    canvas.fill(
      shape(
        'M 52 54 C 70 60 38 66 40 74 C 42 84 66 84 66 104 L 22 104 C 22 88 26 82 29 74 C 33 64 56 60 52 54 Z',
      ),
      cream,
    );
    for (const [x, y, size] of [
      [24, 64, 1],
      [76, 66, 1.15],
      [66, 55, 0.7],
    ]) {
      // Each tree is drawn around its foot at 0, 0, so x and y say where it stands. At size 1.15
      // the tip lies 24 * 1.15 = 27.6 above that point.
      canvas.at(x, y, size, () => {
        canvas.fill(box(-1.3, -2, 2.6, 7), '#6b4a35');
        canvas.fill(shape('M 0 -24 L 8 -9 L 4.6 -9 L 10 0 L -10 0 L -4.6 -9 L -8 -9 Z'), '#155244');
      });
    }
  },
  robot(canvas: Canvas) {
    canvas.fill(stroke([[50, 32, 50, 22]], 3), cream);
    canvas.fill(ellipse(50, 20, 4.6), '#ffd45e');
    // Two boxes spread into one path need a single fill. The head, from x 25 to 75, then covers
    // the inner three units of each.
    canvas.fill([...box(19, 46, 9, 17, 4), ...box(72, 46, 9, 17, 4)], '#cfe0ff');
    canvas.fill(box(25, 31, 50, 45, 14), cream);
    canvas.fill(box(31, 39, 38, 25, 10), '#27345c');
    for (const x of [42, 58]) canvas.fill(ellipse(x, 50, 3.6, 4.4), '#7df0d2');
    canvas.fill(stroke(shape('M 44.6 57.6 Q 50 61.6 55.4 57.6'), 1.8), '#7df0d2');
    canvas.fill(shape('M 50 82 C 44 78 43 72 50 68 C 57 72 56 78 50 82 Z'), '#5bc98a');
  },
  talk(canvas: Canvas) {
    // The rear bubble ends in alpha 80, about half, so the ground shines through; the cream one
    // must come later to cover it.
    canvas.fill(shape('M 70 70 L 80 82 L 60 74 Z'), '#ffffff80');
    canvas.fill(box(40, 42, 40, 33, 12), '#ffffff80');
    canvas.fill(shape('M 28 52 L 22 70 L 42 58 Z'), cream);
    canvas.fill(box(20, 26, 46, 36, 13), cream);
    for (const x of [33, 43, 53]) canvas.fill(ellipse(x, 44, 3), '#4b4372');
  },
  star(canvas: Canvas) {
    const points = Array.from({ length: 10 }, (_, i) => {
      // Even points are tips at radius 28, odd ones notches at 13, 36 degrees apart. The quarter
      // turn taken off puts the first tip on top, at 50, 23.
      const [angle, radius] = [(i / 10) * Math.PI * 2 - Math.PI / 2, i % 2 ? 13 : 28];
      return [50 + Math.cos(angle) * radius, 51 + Math.sin(angle) * radius];
    });
    const outline = points.flat();
    // A stroke does not close itself, so the first two points, four numbers, are repeated to round
    // the last joint too. Its width of 6 softens the tips and carries them 3 units further out.
    canvas.fill([...stroke([[...outline, ...outline.slice(0, 4)]], 6), outline], '#ffe9a8');
  },
  cup(canvas: Canvas) {
    // The handle is a whole ring; the cup drawn next covers its left part.
    canvas.fill(without(ellipse(69, 54, 11), ellipse(69, 54, 5.6)), cream);
    canvas.fill(
      shape('M 27 42 L 69 42 L 67 68 C 66 75 61 78 55 78 L 41 78 C 35 78 30 75 29 68 Z'),
      cream,
    );
    canvas.fill(ellipse(48, 42, 21, 4.6), '#8a5238');
    canvas.fill(
      stroke(shape('M 41 33 C 37 28 45 26 41 20 M 54 33 C 50 28 58 26 54 20'), 2.8),
      '#ffffffb0',
    );
  },
  book(canvas: Canvas) {
    canvas.fill(
      shape(
        'M 20 34 C 32 29 43 30 50 36 C 57 30 68 29 80 34 L 80 74 C 68 69 57 70 50 76 C 43 70 32 69 20 74 Z',
      ),
      cream,
    );
    canvas.fill(shape('M 50 36 C 57 30 68 29 80 34 L 80 74 C 68 69 57 70 50 76 Z'), '#eadfcb');
    canvas.fill(
      stroke(
        shape(
          'M 27 43 Q 36 40 43 44 M 27 51 Q 36 48 43 52 M 27 59 Q 36 56 43 60 M 57 44 Q 64 40 73 43 M 57 52 Q 64 48 73 51',
        ),
        2,
      ),
      '#b9a88c',
    );
  },
} satisfies Record<string, (canvas: Canvas) => void>;

/**
 * Works because `satisfies` checks the signs without widening their names; a Record annotation
 * would turn this into plain string.
 */
type Sign = keyof typeof signs;

const known: Record<string, [Sign, Color]> = {
  'group:101': ['home', '#5aa9c9'],
  'group:102': ['mountains', '#5b8fe0'],
  'group:103': ['pot', '#7a5be6'],
  'channel:201': ['path', '#ef8f63'],
  'channel:202': ['leaf', '#2fa46a'],
  'bot:301': ['robot', '#4f7df0'],
};

const grounds = ['#5aa9c9', '#7a5be6', '#ef8f63', '#2fa46a', '#e0607e', '#4f7df0', '#d99a2b'];

function inventEmblem(seed: string): [Sign, Color] {
  // The order of calls is part of the result: the sign takes the first number and the ground the
  // second. Reordering or extending either list changes emblems that are not in `known`.
  const random = randomFrom(seed);
  // The number stays below 1, so the index stays inside the list: 0.5 with seven grounds gives
  // floor(3.5) = 3, '#2fa46a'.
  const pick = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length)];
  if (seed.startsWith('bot:')) return ['robot', pick(grounds)];
  return [
    pick(['talk', 'star', 'cup', 'book', 'leaf', 'home', 'mountains', 'path']),
    pick(grounds),
  ];
}

export function drawEmblem(canvas: Canvas, seed: string) {
  // Looked up with the prefix included: 'group:102' gets the mountains, while an unlisted id falls
  // through to an invented emblem.
  const [sign, ground] = known[seed] ?? inventEmblem(seed);
  canvas.fill(box(0, 0, 100, 100), {
    from: [20, 0],
    to: [80, 100],
    colors: [lighter(ground, 0.28), ground, darker(ground, 0.16)],
  });
  signs[sign](canvas);
}
