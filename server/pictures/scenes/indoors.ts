/*
 * Supplies pieces for indoor pictures: strokes that look like writing, a surface of boards and a
 * potted plant. The writing comes back as a path for the caller to fill, while the other two paint
 * straight onto the canvas. All of them take their variation from the random function they are
 * given.
 */
import { type Frame, between } from './scenery';
import { type Color, darker, faded, lighter, mix } from '../drawing/colors';
import { type Path, box, ellipse, shape, stroke } from '../drawing/shapes';

/** A line of handwriting that says nothing. */
export function scrawl(
  random: () => number,
  x: number,
  y: number,
  length: number,
  size: number,
): Path {
  const words: Path = [];
  // The loop stops once no more than one size is left, so a cut-off last word is still longer than
  // one size. Size must be positive, or the loop cannot end.
  for (let from = x; from < x + length - size;) {
    const word = Math.min(between(random, 3, 8) * size, x + length - from);
    const turns = Math.max(3, Math.round((word / size) * 1.5));
    const line: number[] = [];
    for (let i = 0; i <= turns; i++) {
      // Even points stay on the baseline and odd ones jump up by 1 to 1.8 sizes, which gives the
      // zigzag. A word 6 sizes long gets 9 turns.
      const rise = i % 2 ? between(random, 1, 1.8) * size : 0;
      line.push(from + (i / turns) * word, y - rise);
    }
    words.push(...stroke([line], 0.5 * size));
    from += word + 1.6 * size;
  }
  return words;
}

/** Boards that run across the picture, with a few lines of grain. */
export function boards(
  { canvas, width, height, unit, random }: Frame,
  top: number,
  color: Color,
  board: number,
) {
  for (let y = top; y < height; y += board) {
    const tone = mix(color, darker(color, 0.22), random() * 0.7);
    // The board stops 0.22 units short of the next one. The second loop fills exactly that gap
    // with a dark seam, so both numbers must change together.
    canvas.fill(box(0, y, width, board - unit * 0.22), tone);
    const grain: Path = [];
    for (let i = 0; i < 7; i++) {
      const line = y + between(random, 0.08, 0.92) * board;
      const from = random() * width * 0.8;
      const long = width * between(random, 0.15, 0.6);
      grain.push(
        ...stroke(
          shape(
            `M ${from} ${line} Q ${from + long / 2} ${line + between(random, -1, 1) * unit} ${from + long} ${line}`,
          ),
          unit * 0.14,
        ),
      );
    }
    canvas.fill(grain, faded(darker(color, 0.45), 0.35));
  }
  for (let y = top + board; y < height; y += board) {
    canvas.fill(box(0, y - unit * 0.22, width, unit * 0.22), darker(color, 0.5));
  }
}

/** A leafy plant in a pot, 40 wide and 60 high in units of `scale`. */
export function drawPot(
  { canvas, random }: Frame,
  x: number,
  foot: number,
  scale: number,
  pot = '#d9704f',
  leaf = '#3f9a63',
) {
  canvas.at(x, foot, scale, () => {
    canvas.fill(ellipse(2, 0, 18, 3), '#5a3a3a50', { blur: 3 });
    const leaves: [number, number, number][] = [];
    for (let i = 0; i < 13; i++) {
      // The 13 leaves fan out evenly from -1.35 to 1.35, each with a small random shift. At most
      // 37 long and rooted 20 above the foot, they stay within the height of 60.
      leaves.push([
        (i / 12 - 0.5) * 2.7 + between(random, -0.12, 0.12),
        between(random, 20, 37),
        random(),
      ]);
    }
    // The longest leaves are painted first, so the short ones end up in front and are not hidden.
    leaves.sort((a, b) => b[1] - a[1]);
    for (const [angle, long, tone] of leaves) {
      const color = mix(darker(leaf, 0.25), lighter(leaf, 0.25), tone);
      canvas.at(
        0,
        -20,
        1,
        () => {
          canvas.fill(
            shape(
              `M 0 0 C -8 ${-long * 0.4} -6 ${-long * 0.8} 0 ${-long} C 6 ${-long * 0.8} 8 ${-long * 0.4} 0 0 Z`,
            ),
            { from: [-5, 0], to: [5, 0], colors: [lighter(color, 0.14), color] },
          );
          canvas.fill(stroke([[0, -2, 0, -long * 0.9]], 0.7, 0.2), lighter(color, 0.35));
        },
        angle,
      );
    }
    canvas.fill(
      shape(
        'M -14 -22 L 14 -22 L 11 -2 C 10.6 0 9.6 0.6 8 0.6 L -8 0.6 C -9.6 0.6 -10.6 0 -11 -2 Z',
      ),
      { from: [-14, 0], to: [14, 0], colors: [lighter(pot, 0.25), pot, darker(pot, 0.25)] },
    );
    // The rim spans -25 to -19 and so covers the point at -20 where all the leaves meet. It has to
    // be painted after them.
    canvas.fill(box(-15.6, -25, 31.2, 6, 1.6), {
      from: [-15, 0],
      to: [15, 0],
      colors: [lighter(pot, 0.34), lighter(pot, 0.08), darker(pot, 0.18)],
    });
  });
}
