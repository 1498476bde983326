/** Portraits in a flat, friendly manner. */
import { type HairStyle, hairStyles } from './hair';
import { type Look, lookOf } from './looks';
import type { Canvas } from '../drawing/canvas';
import { type Color, darker, faded, lighter, mix } from '../drawing/colors';
import { ellipse, moved, box, shape, stroke, without } from '../drawing/shapes';

/**
 * Serves three times: as the face itself, as the clip for hair shadow and stubble, and, moved
 * down, as the shadow on the neck.
 */
const head = shape(
  'M 50 21 C 61.5 21 67.8 29 67.8 42 C 67.8 49 66.8 54 64 58.5 C 60.5 64 56 67.4 50 67.4 ' +
    'C 44 67.4 39.5 64 36 58.5 C 33.2 54 32.2 49 32.2 42 C 32.2 29 38.5 21 50 21 Z',
);
/**
 * Runs down to y 112 so that the lower edge lies outside the picture.
 */
const shoulders = shape(
  'M 8 112 C 8.5 91 19 83.5 35 79.5 C 38 78.7 40.5 78 42 77 L 58 77 C 59.5 78 62 78.7 65 79.5 ' +
    'C 81 83.5 91.5 91 92 112 Z',
);
/**
 * Begins at y 56, well above the chin at 67.4, so no gap can open between head and neck.
 */
const neck = shape(
  'M 43.2 56 L 56.8 56 L 56.8 72 C 57 76.5 59.6 78.2 63 79 C 60 87.5 40 87.5 37 79 C 40.4 78.2 43 76.5 43.2 72 Z',
);
/** On a field of 100 by 100; the corners are cut off where pictures of people are round. */
export function drawFace(canvas: Canvas, seed: string) {
  const look = lookOf(seed);
  const { background } = look;

  // Filled before the enlargement below, so it matches the field exactly.
  canvas.fill(box(0, 0, 100, 100), {
    from: [34, 22],
    radius: 92,
    colors: [lighter(background, 0.42), background, darker(background, 0.14)],
  });
  // The head fills the picture well, so that the face can be told in a list.
  canvas.at(50, 54, 1.14, () => canvas.at(-50, -52, 1, () => drawPerson(canvas, look)));
}

/**
 * Paints from back to front, and the order carries the picture: back hair, body, ears, head,
 * features, front hair, glasses. Coordinates are those before the enlargement in drawFace, which
 * takes y to 54 + 1.14 * (y - 52); the shoulders' 112 lands at 122.4.
 */
function drawPerson(canvas: Canvas, look: Look) {
  const hair: HairStyle = hairStyles[look.hair];
  const { skin, hairColor } = look;
  if (hair.back) {
    canvas.fill(hair.back, {
      from: [50, 12],
      to: [50, 88],
      colors: [darker(hairColor, 0.08), darker(hairColor, 0.26)],
    });
  }
  drawBody(canvas, look);
  // The ears sit on the widest points of the head, which is painted afterwards and hides their
  // inner halves.
  for (const x of hair.hidesEars ? [] : [32.2, 67.8]) {
    canvas.fill(ellipse(x, 47.5, 3.5, 5), skin);
    canvas.fill(ellipse(x, 47.8, 1.7, 2.9), darker(skin, 0.16));
  }
  canvas.fill(head, {
    from: [38, 30],
    to: [70, 58],
    colors: [lighter(skin, 0.12), skin, darker(mix(skin, '#e07a5f', 0.2), 0.04)],
  });
  // Comes before the front hair, so that a fringe and its shadow can fall over brows and eyes.
  drawFeatures(canvas, look);
  // What the hair throws on the forehead sets the two apart.
  canvas.fill(moved(hair.front, 0, 1.5), faded(darker(skin, 0.45), 0.35), { clip: head });
  canvas.fill(hair.front, {
    from: [36, 14],
    to: [66, 56],
    colors: [lighter(hairColor, 0.1), hairColor, darker(hairColor, 0.14)],
  });
  for (const strand of hair.strands ?? []) {
    canvas.fill(stroke(shape(strand), 0.9, 0.3), faded(lighter(hairColor, 0.45), 0.4));
  }
  hair.details?.(canvas, hairColor);
  // Does not depend on `hidesEars`: earrings are painted over the hair, just below where the ears
  // end at y 52.5.
  if (look.earrings) {
    for (const x of [31.8, 68.2]) canvas.fill(ellipse(x, 54, 1.4), look.earrings);
  }
  if (look.glasses) drawGlasses(canvas, look.glasses);
}

function drawBody(canvas: Canvas, { clothes, clothesColor, skin }: Look) {
  const shade = darker(clothesColor, 0.2);
  // The casts keep from and to as pairs; without them TypeScript would infer number[] for this
  // separate object.
  const cloth = {
    from: [30, 78] as [number, number],
    to: [70, 104] as [number, number],
    colors: [lighter(clothesColor, 0.08), clothesColor, darker(clothesColor, 0.12)],
  };
  // The hood lies behind the shoulders, so it has to be filled before them.
  if (clothes === 'hoodie') {
    canvas.fill(
      shape('M 27 84 C 29 72 38 67 50 67 C 62 67 71 72 73 84 C 66 92 34 92 27 84 Z'),
      shade,
    );
  }
  canvas.fill(shoulders, cloth);
  // The light wedge is what shows between the lapels, which are added further down.
  if (clothes === 'jacket') canvas.fill(shape('M 40 79 L 50 112 L 60 79 Z'), '#fdf8f2');
  if (clothes === 'shawl') canvas.fill(shape('M 40 79 L 50 112 L 60 79 Z'), '#f7e9ef');
  canvas.fill(neck, skin);
  // The chin's shadow is the head moved down 4.5 and clipped to the neck. The head itself is
  // painted later, leaving a band from its chin at 67.4 to 71.9.
  canvas.fill(moved(head, 0, 4.5), darker(mix(skin, '#d9694f', 0.25), 0.14), { clip: neck });
  if (clothes === 'tee') {
    // Covers the seam between neck and cloth: at x 50 the neck ends near y 85.4, and this line is
    // centred near 86.3 with 1.1 to either side.
    canvas.fill(stroke(shape('M 36.4 79.2 C 40 88.6 60 88.6 63.6 79.2'), 2.2), shade);
  }
  if (clothes === 'turtleneck') {
    canvas.fill(
      shape(
        'M 41.4 69 C 46 72.5 54 72.5 58.6 69 C 59 74 60 78 65 80 C 60 90 40 90 35 80 C 40 78 41 74 41.4 69 Z',
      ),
      lighter(clothesColor, 0.1),
    );
    canvas.fill(stroke(shape('M 40.6 76 C 46 79.6 54 79.6 59.4 76'), 0.8), shade);
  }
  if (clothes === 'hoodie') {
    canvas.fill(stroke(shape('M 35 79.4 C 39 90 61 90 65 79.4'), 3.6), lighter(clothesColor, 0.12));
    canvas.fill(
      stroke(shape('M 43 87 C 42.6 91 42.4 94 42.6 97 M 57 87 C 57.4 91 57.6 94 57.4 97'), 1.1),
      '#fff8ee',
    );
  }
  if (clothes === 'shirt') {
    canvas.fill(
      shape('M 41.8 73 L 35 79 L 42 90 L 50 83.5 L 58 90 L 65 79 L 58.2 73 L 50 84 Z'),
      lighter(clothesColor, 0.16),
    );
    canvas.fill(stroke([[50, 85, 50, 104]], 0.8), shade);
    canvas.fill([...ellipse(50, 91, 0.9), ...ellipse(50, 98, 0.9)], lighter(clothesColor, 0.5));
  }
  if (clothes === 'jacket') {
    canvas.fill(
      shape(
        'M 38.5 77.5 L 33 80.5 L 36 90 L 40 90.5 L 49.5 106 L 49.5 103 Z M 61.5 77.5 L 67 80.5 L 64 90 L 60 90.5 L 50.5 106 L 50.5 103 Z',
      ),
      lighter(clothesColor, 0.13),
    );
  }
  if (clothes === 'scrubs') {
    // The neckline is skin painted over the cloth, not a hole in it; the trim then hides its edge.
    canvas.fill(shape('M 39 79 L 50 93 L 61 79 C 58 84 42 84 39 79 Z'), skin);
    canvas.fill(stroke(shape('M 37 79 L 50 94.5 L 63 79'), 2.4), lighter(clothesColor, 0.3));
  }
  if (clothes === 'shawl') {
    canvas.fill(
      shape(
        'M 38 77 C 28 79.5 15 84 9 104 L 50 122 L 91 104 C 85 84 72 79.5 62 77 C 60 86 55 94 50 98 C 45 94 40 86 38 77 Z',
      ),
      lighter(clothesColor, 0.1),
    );
    for (const [x, y] of [
      [27, 90],
      [36, 97],
      [64, 97],
      [73, 90],
      [39, 86],
      [61, 86],
    ]) {
      canvas.fill(ellipse(x, y, 2), '#f6c9d8');
      canvas.fill(ellipse(x, y, 0.8), '#f2a33c');
    }
  }
}

function drawFeatures(canvas: Canvas, look: Look) {
  const { skin, hairColor, smile = 'closed' } = look;
  // Mixed from the skin, so that freckles, nose, creases and mouth suit each tone.
  const line = darker(mix(skin, '#b4503c', 0.35), 0.3);
  for (const x of [39, 61]) {
    // Both ends have the same red and differ in alpha, 66 down to 00, so the blush fades out at
    // its rim without a visible edge.
    canvas.fill(ellipse(x, 54.5, 5), {
      from: [x, 54.5],
      radius: 5,
      colors: ['#ee6f5c66', '#ee6f5c00'],
    });
  }
  if (look.freckles) {
    for (const [x, y] of [
      [38, 52],
      [41, 53.5],
      [39.5, 55],
      [59, 53.5],
      [62, 52],
      [60.5, 55],
      [43.5, 52],
      [56.5, 52],
    ]) {
      canvas.fill(ellipse(x, y, 0.5), faded(line, 0.7));
    }
  }
  // Has to precede nose and mouth, which would otherwise vanish under a full beard.
  if (look.beard) drawBeard(canvas, look.beard, hairColor);
  const brow = look.old ? mix(hairColor, '#8a7a70', 0.4) : darker(hairColor, 0.25);
  const browWidth = look.lashes ? 1.1 : 1.8;
  canvas.fill(stroke(shape('M 38.6 41.6 C 40.5 39.9 43.4 39.7 45.8 40.9'), browWidth), brow);
  // The other brow mirrored by taking x from 100: 45.8 becomes 54.2. Change both together.
  canvas.fill(stroke(shape('M 61.4 41.6 C 59.5 39.9 56.6 39.7 54.2 40.9'), browWidth), brow);
  for (const x of [42.4, 57.6]) {
    canvas.fill(ellipse(x, 47.3, 2, 2.5), '#33232b');
    // Shifted the same way in both eyes, not mirrored, so that they catch the light on one side.
    canvas.fill(ellipse(x + 0.6, 46.4, 0.7), '#ffffff');
    // Points away from the nose. For the eye at 42.4 it is -1, so the lash runs from 44.6 over the
    // eye to 40.1 and flicks out to 38.7, thinning on the way.
    const out = x < 50 ? -1 : 1;
    if (look.lashes) {
      const lash = `M ${x - out * 2.2} 45.8 Q ${x} 43.6 ${x + out * 2.3} 45.6 L ${x + out * 3.7} 44.8`;
      canvas.fill(stroke(shape(lash), 0.9, 0.6), '#33232b');
    }
    if (look.old) {
      canvas.fill(
        stroke(shape(`M ${x - 2.4} 51.4 Q ${x} 52.6 ${x + 2.4} 51.4`), 0.5),
        faded(line, 0.45),
      );
    }
  }
  canvas.fill(
    stroke(shape('M 50.4 48.5 C 51.6 51.4 52.6 53.2 51.4 54 C 50.6 54.5 49.6 54.4 48.8 54'), 1),
    faded(line, 0.75),
  );
  drawMouth(canvas, smile, line);
}

function drawMouth(canvas: Canvas, smile: NonNullable<Look['smile']>, line: Color) {
  if (smile === 'open') {
    const mouth = shape(
      'M 43.8 57.6 C 47.5 58.7 52.5 58.7 56.2 57.6 C 55.6 61.8 53.3 63.6 50 63.6 C 46.7 63.6 44.4 61.8 43.8 57.6 Z',
    );
    canvas.fill(mouth, '#8e2f3b');
    // Teeth and tongue are larger than the opening and rely on the clip: the box spans x 42 to 58,
    // the mouth just 43.8 to 56.2.
    canvas.fill(box(42, 56, 16, 3.7), '#ffffff', { clip: mouth });
    canvas.fill(ellipse(50, 64, 3.6, 2), '#e9737a', { clip: mouth });
    return;
  }
  // Whatever is neither open nor closed gets the lopsided line, which ends higher on the right, at
  // 58.2 against 60.
  const path =
    smile === 'closed'
      ? 'M 44.6 58.8 C 47 61.6 53 61.6 55.4 58.8'
      : 'M 45.4 60 C 49 61.4 53 60.8 55.8 58.2';
  canvas.fill(stroke(shape(path), 1.3), line);
}

function drawBeard(canvas: Canvas, beard: NonNullable<Look['beard']>, color: Color) {
  const jaw = shape(
    'M 32.3 45 C 33.6 50 35.6 52.6 39.5 54.6 C 43 56.2 46 54.6 50 54.8 C 54 54.6 57 56.2 60.5 54.6 ' +
      'C 64.4 52.6 66.4 50 67.7 45 C 68.6 53 66.6 60 63 64.6 C 59.6 69.4 55 71.6 50 71.6 C 45 71.6 40.4 69.4 37 64.6 C 33.4 60 31.4 53 32.3 45 Z',
  );
  // Stubble is a tint on the skin and is clipped to the head. The full beard below is not, so it
  // hangs past the chin, to 71.6 instead of 67.4.
  if (beard === 'stubble') canvas.fill(jaw, faded(mix(color, '#8a6a5c', 0.3), 0.3), { clip: head });
  if (beard === 'full')
    canvas.fill(jaw, { from: [50, 46], to: [50, 72], colors: [color, darker(color, 0.15)] });
  if (beard === 'moustache') {
    canvas.fill(
      shape(
        'M 50 55.4 C 46 53.8 42.4 55.6 40.4 60.4 C 44 60.4 47.4 60.2 50 58.8 C 52.6 60.2 56 60.4 59.6 60.4 C 57.6 55.6 54 53.8 50 55.4 Z',
      ),
      color,
    );
  }
}

function drawGlasses(canvas: Canvas, glasses: NonNullable<Look['glasses']>) {
  const frame = '#2f2a3d';
  for (const x of [42, 58]) {
    // Inner and outer outline differ by 1 on each side, which is the thickness of the frame: 6.2 -
    // 5.2, or (13.2 - 11.2) / 2.
    const [outer, inner] =
      glasses === 'round'
        ? [ellipse(x, 47.4, 6.2), ellipse(x, 47.4, 5.2)]
        : [box(x - 6.6, 42.6, 13.2, 9.8, 3), box(x - 5.6, 43.6, 11.2, 7.8, 2.2)];
    canvas.fill(inner, '#ffffff2e');
    // Both outlines come from the same helper and run the same way round, as `without` requires to
    // cut the lens out.
    canvas.fill(without(outer, inner), frame);
  }
  canvas.fill(stroke(shape('M 47.8 46.6 Q 50 45.2 52.2 46.6'), 1), frame);
  // The side pieces start at x 35.8, the outer edge of a round lens (42 - 6.2), and slightly
  // inside the frame of a square one.
  canvas.fill(
    stroke(
      [
        [35.8, 46, 32.4, 45],
        [64.2, 46, 67.6, 45],
      ],
      1,
    ),
    frame,
  );
}
