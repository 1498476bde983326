/** Hair and hats, drawn around a head whose face spans (32, 22) to (68, 67) on a field of 100 by 100. */
import type { Canvas } from '../drawing/canvas';
import { type Color, darker, faded, lighter } from '../drawing/colors';
import { blob, ellipse, type Path, shape, stroke } from '../drawing/shapes';

/**
 * The coordinates of every part are in the portrait's field of 100 by 100, so a new style has to
 * be drawn to the same face. Only the front is required; the beanie supplies one too, although its
 * cap is painted by its details. The strands stay path text while back and front are already a
 * Path, so whoever draws them has to run them through shape before they can be stroked.
 */
export interface HairStyle {
  /** Lies behind head and shoulders. */
  back?: Path;
  /** Lies on the forehead. */
  front: Path;
  /** Thin lines that show how the hair falls. */
  strands?: string[];
  /**
   * Set for wavy, long and bob, whose front locks come down both sides of the face to a y between
   * 56 and 62. Other styles leave it out, so undefined has to be read as no.
   */
  hidesEars?: boolean;
  /**
   * For what a single filled outline can't express, such as blur, gradients or a second colour. It
   * is handed the hair colour, but receding and beanie, the two that use this, take only the
   * canvas and bring fixed colours.
   */
  details?: (canvas: Canvas, color: Color) => void;
}

/** A cloud of curls along a row of places. */
const curls = (places: number[], size: number): Path => {
  // All curls go into one Path, so a single fill gives the whole cloud one colour or one gradient.
  const path: Path = [];
  // The places are a flat row of x and y in turn, hence the step of two. The row must have an even
  // length, or the last curl would get no y.
  for (let i = 0; i < places.length; i += 2) {
    // The index stands in for chance, so the curls differ in size yet come out the same each time.
    // For i = 0, 2, 4, 6, 8 the remainder is 0, 4, 3, 2, 1, after which it repeats; with size 5
    // the radii are 5, 6.43, 6.07, 5.71 and 5.36.
    path.push(...ellipse(places[i], places[i + 1], size * (1 + ((i * 7) % 5) / 14)));
  }
  return path;
};

/**
 * The paths are built once, when the module loads, and are shared by all portraits, so nobody may
 * change them in place. Using satisfies instead of a type annotation checks each entry against
 * HairStyle but keeps the literal keys, on which HairName depends. The price is that an optional
 * part isn't known on every entry: code that looks up a style by name should take it as a
 * HairStyle first.
 */
export const hairStyles = {
  short: {
    front: shape(
      'M 31.6 46 C 28 27 37 15.5 51 15.5 C 65 15.5 72 27 68.4 46 C 67 44 66.6 40 65.5 36.5 ' +
        'C 58 37 49 35 44.5 29.5 C 42 33.5 38 35.5 34.6 36.5 C 33.4 40 33 44 31.6 46 Z',
    ),
    strands: ['M 46 28 C 50 32 57 34 63 33.5', 'M 49 24 C 54 28 60 29.5 65 29'],
  },
  quiff: {
    front: shape(
      'M 32 44 C 31 38 31 34 32.5 30 C 31 20 42 11.5 53 13 C 64 12 71.5 21 68.5 31 ' +
        'C 69 35 69 40 68 44 C 67 41 66.5 37 64.5 33.5 C 58 34.5 46 32.5 41 28.5 C 37 31 33.4 37 32 44 Z',
    ),
    strands: ['M 41 27 C 42 21 47 17 54 17', 'M 49 29 C 50 24 55 20 62 20.5'],
  },
  crop: {
    front: shape(
      'M 32 43 C 29.5 27 39 18.5 50 18.5 C 61 18.5 70.5 27 68 43 C 66.8 40 66.4 36 64 32.5 ' +
        'C 58 30 42 30 36 32.5 C 33.6 36 33.2 40 32 43 Z',
    ),
  },
  receding: {
    front: shape(
      'M 31.8 50 C 28.8 44 28.6 33 33.4 26.4 C 35 24.4 37.6 25.2 37 28 C 36.2 32 35.4 36 34.6 40 C 34 43 33 47 31.8 50 Z ' +
        'M 68.2 50 C 71.2 44 71.4 33 66.6 26.4 C 65 24.4 62.4 25.2 63 28 C 63.8 32 64.6 36 65.4 40 C 66 43 67 47 68.2 50 Z',
    ),
    // A shine on the bare crown between the two side patches, which mirror each other around x =
    // 50. The last two digits of the colour make it a quarter opaque, and the blur takes away its
    // edge.
    details: (canvas) => canvas.fill(ellipse(46, 26.5, 5, 2, -0.2), '#ffffff40', { blur: 2 }),
  },
  curly: {
    front: curls(
      [
        33, 37, 33, 31, 36, 25, 41, 20.5, 47, 18, 53, 18, 59, 20.5, 64, 25, 67, 31, 67, 37, 40, 27,
        46, 25, 52, 25, 58, 26, 63, 31, 38, 31,
      ],
      5,
    ),
  },
  wavy: {
    hidesEars: true,
    back: blob([
      50, 13, 66, 17, 73, 31, 72, 46, 76, 58, 73, 70, 75, 80, 64, 85, 36, 85, 25, 80, 27, 70, 24,
      58, 28, 46, 27, 31, 34, 17,
    ]),
    front: shape(
      'M 56 17 C 44 13 30 22 30 38 C 29 45 27 50 28.5 56 C 33 52 34.5 45 35 40 C 44 38.5 53 32 56 23.5 ' +
        'C 58 32 63 37 65.4 41 C 66 47 67.5 52 71 56 C 73 50 70.5 45 70.4 38 C 70.5 25 65 17 56 17 Z',
    ),
    strands: [
      'M 53 20 C 49 29 42 34 34 35.5',
      'M 50 17.5 C 42 20 35 26 33 34',
      'M 60 20 C 65 25 67 31 67.6 37',
    ],
  },
  long: {
    hidesEars: true,
    back: shape(
      'M 50 14 C 64 14 72.5 24 72 40 C 72 58 74.5 72 75.5 90 L 24.5 90 C 25.5 72 28 58 28 40 C 27.5 24 36 14 50 14 Z',
    ),
    front: shape(
      'M 50 15 C 36 14.5 28 26 29 42 C 29 50 29.6 56 31 60 C 33.4 54 33.4 46 34 40.5 ' +
        'C 39 42.5 44 42.8 50 42.5 C 56 42.8 61 42.5 66 40.5 C 66.6 46 66.6 54 69 60 ' +
        'C 70.4 56 71 50 71 42 C 72 26 64 14.5 50 15 Z',
    ),
    strands: [
      'M 44 27 C 43 33 42.6 37 42.8 41',
      'M 52 25 C 52.5 32 52.5 36 52 41',
      'M 60 27 C 61 32 61 36 60.5 40',
    ],
  },
  bob: {
    hidesEars: true,
    back: shape(
      'M 50 14 C 65 14 73 24 73 40 C 73.5 52 73 60 70 67 C 62 69.5 38 69.5 30 67 C 27 60 26.5 52 27 40 C 27 24 35 14 50 14 Z',
    ),
    front: shape(
      'M 43 16 C 32 19 27.6 30 28.6 44 C 28.8 51 29.4 57 31 62 C 34 56 33.8 47 34.6 41 C 40 37 43.6 31 45.5 25.5 ' +
        'C 50 33.5 58 38 65.4 40 C 66.2 47 66 56 69 62 C 70.6 57 71.2 51 71.4 44 C 72.6 24 60 11 43 16 Z',
    ),
    strands: [
      'M 46 22 C 52 30 59 34 67 36',
      'M 49 18 C 56 23 64 28 69 35',
      'M 41 21 C 38 28 34 33 31.6 38',
    ],
  },
  bun: {
    back: ellipse(50, 13.5, 8.5, 7.5),
    front: shape(
      'M 31.6 45 C 28.5 27 37 16 50 16 C 63 16 71.5 27 68.4 45 C 67.4 40 66.6 35.5 63 31 ' +
        'C 58 27.5 53 26.6 47 26.8 C 41 27.5 36 31 34 37 C 33 40 32.6 43 31.6 45 Z',
    ),
    strands: [
      'M 46 25 C 47 21 48 19 50 17.5',
      'M 56 26.5 C 55.5 22.5 54 20 52 18',
      'M 38 28 C 40 23.5 43 20.5 47 18.5',
    ],
  },
  twoBuns: {
    back: [...ellipse(32.5, 19.5, 8), ...ellipse(67.5, 19.5, 8)],
    front: shape(
      'M 31.2 50 C 27 28 36 16 50 16 C 64 16 73 28 68.8 50 C 67.2 47 66.6 43 66 39.5 ' +
        'C 60.5 41.5 55.5 42 50 40.8 C 44.5 42 39.5 41.5 34 39.5 C 33.4 43 32.8 47 31.2 50 Z',
    ),
    strands: [
      'M 50 17 C 50 25 49.6 33 50 40',
      'M 42 25 C 41 31 41 35 41.4 40',
      'M 58 25 C 59 31 59 35 58.6 40',
    ],
  },
  grandma: {
    back: curls([29, 50, 28, 42, 72, 42, 71, 50, 30, 34, 70, 34], 6),
    front: curls(
      [
        32, 33, 35, 26, 40, 20.5, 46, 17.5, 53, 17.5, 59, 20, 64.5, 25.5, 68, 33, 40, 27.5, 47, 25,
        54, 25, 60.5, 28,
      ],
      5.6,
    ),
  },
  beanie: {
    front: shape(
      'M 31.4 49 C 30.6 43 31 39 32 34 L 36 34 C 35 41 34 46 31.4 49 Z ' +
        'M 68.6 49 C 69.4 43 69 39 68 34 L 64 34 C 65 41 66 46 68.6 49 Z',
    ),
    // The front of this style is just two tufts that start at y = 34, exactly where the cap ends,
    // and run down beside the ears. The order here matters: cap, then brim, then ribs, each lying
    // on the one before.
    details: (canvas) => {
      const wool = '#e8743b';
      canvas.fill(shape('M 30.5 34 C 28.5 10 43 8.5 50 8.5 C 57 8.5 71.5 10 69.5 34 Z'), {
        from: [36, 10],
        to: [66, 36],
        colors: [lighter(wool, 0.12), wool, darker(wool, 0.12)],
      });
      // The brim reaches from about y = 27 to y = 36 in the middle, so it covers the straight
      // lower edge of the cap at 34 and the upper ends of the tufts.
      canvas.fill(
        shape(
          'M 29 29.5 C 36 26.5 64 26.5 71 29.5 C 72 32.5 72 35.5 71.2 38 C 62 35.2 38 35.2 28.8 38 C 28 35.5 28 32.5 29 29.5 Z',
        ),
        darker(wool, 0.12),
      );
      // Eight ribs, from x = 33 to 66.95. The step is seven equal parts of the brim's ribbed
      // width; a slightly larger one would lose the last rib to the limit of 67.
      for (let x = 33; x <= 67; x += 4.85) {
        canvas.fill(stroke([[x, 29.3, x, 34.6]], 0.7), faded(darker(wool, 0.4), 0.5));
      }
    },
  },
} satisfies Record<string, HairStyle>;

/**
 * Follows the keys above by itself. Removing or renaming a style therefore shows up as a type
 * error wherever a look still asks for it.
 */
export type HairName = keyof typeof hairStyles;
