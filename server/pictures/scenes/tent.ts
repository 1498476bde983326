/*
 * Paints a night camp from back to front: sky, hazy star band, far ridge, trees, near ground, tent
 * and campfire. Later fills cover earlier ones, so the order of calls is the order of depth.
 * Places come from the frame's width and height and sizes from its unit, which lets the picture
 * fit other proportions. Random values are taken from the frame's generator in sequence, so an
 * added or removed draw changes what the later ones get.
 */
import { type Scene, between, fillDown, light, pine, ridge, stars } from './scenery';
import { mix } from '../drawing/colors';
import { type Path, ellipse, shape, speck, stroke } from '../drawing/shapes';

export const tent: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  fillDown(frame, 0, height, ['#0b1233', '#1a2a5c', '#35508a', '#6b7fae', '#b79aa8']);
  // The Milky Way: a band of faint haze with more stars in it.
  canvas.at(
    width * 0.55,
    height * 0.3,
    unit,
    () => {
      // The slice keeps the seven characters of '#rrggbb', so the appended '38' is the alpha: 56
      // of 255, about 22 percent. The overlapping blurred ellipses add up to an uneven haze.
      for (let i = 0; i < 16; i++) {
        const along = between(random, -75, 75);
        canvas.fill(
          ellipse(along, between(random, -5, 5), between(random, 10, 24), between(random, 3, 8)),
          mix('#8d9be0', '#e0a8d0', random()).slice(0, 7) + '38',
          { blur: 7, glow: true },
        );
      }
      const dust: Path = [];
      // Three random numbers less 1.5 give -1.5 to 1.5 with most values near 0, so the dust
      // reaches 22.5 to either side but thickens along the middle. All specks share one path and
      // need a single fill.
      for (let i = 0; i < 420; i++)
        dust.push(
          ...speck(
            between(random, -90, 90),
            (random() + random() + random() - 1.5) * 15,
            between(random, 0.06, 0.2),
          ),
        );
      canvas.fill(dust, '#ffffffb0');
    },
    -0.7,
  );
  stars(frame, height * 0.7, 260);
  canvas.fill(ridge(frame, height * 0.54, height * 0.16, 0.55), {
    from: [0, height * 0.54],
    to: [0, height * 0.8],
    colors: ['#33457a', '#56628f'],
  });
  const trees: Path = [];
  // Runs from 10 units before the left edge to 10 past the right one, so trees standing outside
  // still reach into the picture.
  for (let x = -unit * 10; x < width + unit * 10; x += unit * between(random, 2, 6)) {
    // 0 in the middle and 1 at the left and right edges. Before the random factor a tree measures
    // 10 units in the middle, 27 at three quarters of the width and 44 at the edge, which leaves a
    // clearing for the tent.
    const aside = Math.abs(x / width - 0.5) * 2;
    trees.push(
      ...pine(x, height * 0.84, unit * (10 + aside * 34) * between(random, 0.7, 1.1), random),
    );
  }
  canvas.fill(trees, {
    from: [0, height * 0.4],
    to: [0, height * 0.82],
    colors: ['#101a38', '#17233f'],
  });
  canvas.fill(ridge(frame, height * 0.78, unit * 4, 0.4), {
    from: [0, height * 0.78],
    to: [0, height],
    colors: ['#1c2a35', '#0d141f'],
  });
  const [x, y] = [width * 0.46, height * 0.86];
  // Laid before the tent, which therefore covers the middle of the glow; the fire's light at the
  // end falls over everything.
  light(frame, x, y - unit * 8, unit * 42, '#ff9d45', 0.36);
  canvas.at(x, y, unit * 0.9, () => {
    canvas.fill(ellipse(0, 1, 40, 5), '#ffb05a55', { blur: 5 });
    canvas.fill(
      stroke(
        [
          [-2, -31, -42, 2],
          [-2, -31, 46, 2],
        ],
        0.35,
      ),
      '#e9c9a070',
    );
    canvas.fill(shape('M -26 0 C -20 -14 -12 -26 -2 -31 C 12 -28 26 -16 34 0 Z'), {
      from: [-4, -8],
      radius: 34,
      colors: ['#fff0b0', '#ffc163', '#f08a3c', '#b9502d'],
    });
    // The shaded side repeats the right-hand curve of the outline above, from the peak at -2 -31
    // to 34 0. Change both together or the shade leaves the canvas.
    canvas.fill(shape('M -2 -31 C 12 -28 26 -16 34 0 L 12 0 C 10 -14 6 -24 -2 -31 Z'), '#8d341f60');
    canvas.fill(shape('M -2 -31 C -5 -20 -8 -9 -14 0 L 5 0 C 4 -12 2 -22 -2 -31 Z'), {
      from: [-4, -2],
      radius: 24,
      colors: ['#fffbe0', '#ffdc88'],
    });
  });
  canvas.at(width * 0.46 + unit * 44, height * 0.9, unit * 0.6, () => {
    canvas.fill(ellipse(0, 2, 20, 4), '#ff8a3a70', { blur: 4 });
    canvas.fill(
      stroke(
        [
          [-10, 2, 9, -2],
          [-9, -2, 10, 2],
        ],
        3,
      ),
      '#3a2420',
    );
    canvas.fill(
      shape('M -8 0 C -11 -9 -3 -12 -3 -22 C 3 -17 3 -12 5 -14 C 10 -8 9 -3 7 0 Z'),
      '#ff8a2e',
    );
    canvas.fill(shape('M -4 0 C -6 -6 -1 -8 -1 -14 C 4 -9 5 -4 4 0 Z'), '#ffe27a');
    const sparks: Path = [];
    for (let i = 0; i < 22; i++)
      sparks.push(
        ...speck(between(random, -9, 12), between(random, -52, -16), between(random, 0.3, 0.8)),
      );
    canvas.fill(sparks, '#ffc46a');
  });
  // Repeats the place of the fire, 44 units to the right of the tent, so the two have to move
  // together.
  light(frame, width * 0.46 + unit * 44, height * 0.9 - unit * 5, unit * 26, '#ff8a3a', 0.5);
};
