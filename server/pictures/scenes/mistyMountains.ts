/*
 * Paints six mountain ranges in haze, from the palest and farthest to the darkest and nearest.
 * Each pass makes a ridge, sets pines on the three nearest ones and lays blurred mist in front,
 * which the next range then partly covers. The sun goes in before the ranges and the birds after
 * them.
 */
import { bird, type Scene, between, fillDown, light, pine, ridge, ridgeAt } from './scenery';
import { darker, mix } from '../drawing/colors';
import { ellipse, type Path } from '../drawing/shapes';

export const mistyMountains: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  // The sky may stop at 0.55 of the height because the edge of the farthest range lies no lower
  // than 0.27 + 0.25 = 0.52.
  fillDown(frame, 0, height * 0.55, ['#7aa5c9', '#b4cbda', '#f1ddd0', '#fbd3b6']);
  const sun = { x: width * 0.32, y: height * 0.24 };
  light(frame, sun.x, sun.y, unit * 55, '#ffd9a0', 0.9);
  canvas.fill(ellipse(sun.x, sun.y, unit * 4.4), '#fff8e6', { blur: unit * 0.8 });
  const layers = 6;
  for (let i = 0; i < layers; i++) {
    const depth = i / (layers - 1);
    const top = height * (0.27 + depth * 0.44);
    const relief = height * (0.25 - depth * 0.08);
    const color = mix('#a9bfcb', '#14363f', depth ** 1.1);
    const ground = ridge(frame, top, relief, 0.52 - depth * 0.06, i < 3);
    const trees: Path = [];
    if (i >= 3) {
      const size = unit * [3.4, 7, 15][i - 3];
      for (let x = -size; x < width + size; x += size * between(random, 0.1, 0.34)) {
        // Feet are sunk a quarter of the size into the ground, so that no trunk hangs in the air
        // where the slope falls away.
        const foot = ridgeAt(ground, width, x) + size * 0.25;
        trees.push(...pine(x, foot, size * between(random, 0.6, 1.15), random));
      }
    }
    // Each range sinks into the mist that lies before the next one.
    canvas.fill([...trees, ...ground], {
      from: [0, top],
      to: [0, top + relief + height * 0.2],
      colors: [color, color, i < layers - 1 ? mix(color, '#eef0ea', 0.72) : darker(color, 0.4)],
    });
    if (i < layers - 1) {
      for (let k = 0; k < 3; k++) {
        const y = top + relief + height * between(random, 0.02, 0.09);
        canvas.fill(
          ellipse(random() * width, y, unit * between(random, 35, 70), unit * 3.4),
          '#f4f3ec70',
          { blur: unit * 5 },
        );
      }
    }
  }
  for (let i = 0; i < 6; i++) {
    // The third bird is the highest and the others drop away on both sides, which gives a wedge.
    const [x, y] = [width * 0.62 + (i * 4 - 8) * unit, height * 0.2 + Math.abs(i - 2.3) * unit * 2];
    const size = unit * between(random, 0.9, 1.5);
    bird(frame, x, y, size, '#40606e');
  }
};
