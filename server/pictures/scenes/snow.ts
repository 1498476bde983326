/*
 * Paints a snowy evening with a lit hut in a clearing. Three rows of pines go in from far to near,
 * each followed by the ground that covers their feet. The hut is drawn in its own coordinates,
 * then come the glow of its windows, a bank of snow in front and falling flakes over everything.
 */
import { type Scene, between, fillDown, light, pine, ridge, ridgeAt, stars } from './scenery';
import { mix } from '../drawing/colors';
import { type Path, blob, box, ellipse, moved, shape, speck, stroke } from '../drawing/shapes';

export const snow: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  fillDown(frame, 0, height, ['#1f2c56', '#44548a', '#8c86b5', '#e0b3b4', '#f3d2bf']);
  stars(frame, height * 0.3, 110);
  for (let layer = 0; layer < 3; layer++) {
    const depth = layer / 2;
    const ground = ridge(frame, height * (0.56 + depth * 0.09), unit * 7, 0.3);
    const color = mix('#7d84b0', '#24335a', depth);
    const trees: Path = [];
    const size = unit * (11 + depth * 19);
    for (let x = -size; x < width + size; x += size * between(random, 0.16, 0.5)) {
      // The nearest row leaves 30 units free on both sides of the middle for the hut, whose snowy
      // roof reaches 29 * 0.8 = 23.2 units out.
      if (layer === 2 && Math.abs(x - width / 2) < unit * 30) continue;
      trees.push(
        ...pine(x, ridgeAt(ground, width, x) + unit * 2, size * between(random, 0.7, 1.2), random),
      );
    }
    // Snow lies on the upper side of every branch.
    canvas.fill(trees, mix(color, '#f4f3ff', 0.75));
    // The trees were just filled with the pale snow colour. The same shapes in the dark colour,
    // shifted down and clipped to the trees, leave a pale rim along the upper edges. Without the
    // clip the dark copy would stick out below.
    canvas.fill(moved(trees, unit * 0.12, unit * (0.35 + depth * 0.5)), color, { clip: trees });
    canvas.fill(ground, {
      from: [0, height * 0.56],
      to: [0, height],
      colors: [mix('#c8c6e4', '#e9e8f8', depth), mix('#a9b0da', '#b9c3ea', depth)],
    });
  }
  // The origin is the middle of the hut's foot, and one step inside is 0.8 units.
  canvas.at(width * 0.5, height * 0.76, unit * 0.8, () => {
    canvas.fill(ellipse(0, 4, 44, 8), '#ffcb7a70', { blur: 7 });
    canvas.fill(box(-20, -24, 40, 26), {
      from: [-20, 0],
      to: [20, 0],
      colors: ['#6a4334', '#4a2f2e'],
    });
    for (let y = -20; y < 2; y += 4) canvas.fill(stroke([[-20, y, 20, y]], 0.6), '#2f1f2470');
    canvas.fill(box(9, -47, 6, 14), '#4c3a44');
    canvas.fill(box(8, -49, 8, 3, 1.4), '#f4f4ff');
    canvas.fill(
      shape('M -27 -21 L 0 -45 L 27 -21 L 24 -18 L 0 -38 L -24 -18 Z M -20 -22 L 0 -39 L 20 -22 Z'),
      '#4a2f2e',
    );
    canvas.fill(
      shape(
        'M -29 -22 C -26 -27 -6 -46 0 -48 C 6 -46 26 -27 29 -22 C 27 -18 23 -19 21 -22 L 0 -39 L -21 -22 C -23 -19 -27 -18 -29 -22 Z',
      ),
      { from: [0, -48], to: [0, -18], colors: ['#ffffff', '#cfd3f0'] },
    );
    canvas.fill([...box(-15, -17, 10, 10, 1), ...box(5, -17, 10, 10, 1)], '#ffd877');
    canvas.fill(
      stroke(
        [
          [-10, -17, -10, -7],
          [-15, -12, -5, -12],
          [10, -17, 10, -7],
          [5, -12, 15, -12],
        ],
        0.9,
      ),
      '#5a3a2e',
    );
    canvas.fill(box(-4, -14, 8, 16, 1), '#8a4b36');
    canvas.fill(ellipse(2, -6, 0.7), '#ffe7a8');
    // The puffs climb, drift to the right and grow with each step away from the chimney.
    for (let i = 0; i < 5; i++)
      canvas.fill(ellipse(14 + i * 3.4, -54 - i * 6, 3.2 + i * 1.5, 2.6 + i), '#f4eefc38', {
        blur: 3,
      });
  });
  for (const side of [-1, 1])
    light(
      frame,
      width / 2 + side * unit * 8,
      height * 0.76 - unit * 9.6,
      unit * 15,
      '#ffb655',
      0.5,
    );
  // The sides and the bottom of the bank lie outside the picture, so just its upper edge is seen.
  canvas.fill(
    blob([
      -10,
      height * 0.92,
      width * 0.25,
      height * 0.86,
      width * 0.55,
      height * 0.9,
      width + 10,
      height * 0.83,
      width + 30,
      height + 60,
      -30,
      height + 60,
    ]),
    { from: [0, height * 0.84], to: [0, height], colors: ['#f6f4ff', '#c3cbf0'] },
  );
  // Many small sharp flakes look far away, while a few large, blurred and fainter ones seem close.
  // The blur is given in units.
  for (const [size, count, blur, opacity] of [
    [0.3, 260, 0, 0.8],
    [0.6, 90, 0.3, 0.8],
    [1.5, 22, 1.4, 0.55],
  ]) {
    const flakes: Path = [];
    for (let i = 0; i < count; i++)
      flakes.push(
        ...speck(random() * width, random() * height, unit * size * between(random, 0.6, 1.2)),
      );
    canvas.fill(flakes, '#ffffff', { blur: blur * unit, opacity });
  }
};
