/*
 * Paints a field of sunflowers under a summer sky. The petals and seeds are computed once when the
 * module loads, for a flower of radius 1, and each flower reuses them by moving, scaling and
 * turning the canvas. Rows are painted from the horizon towards the viewer, so the leaves of a
 * nearer row cover the stalks behind it.
 */
import { between, cloud, fillDown, type Frame, light, ridge, type Scene } from './scenery';
import { lighter, mix } from '../drawing/colors';
import { ellipse, type Path, shape, speck, stroke } from '../drawing/shapes';

/** Petals of one length around the middle of a flower whose radius is 1. */
function ringOfPetals(count: number, reach: number): Path {
  const path: Path = [];
  for (let i = 0; i < count; i++) {
    // Adding reach * 5 turns each ring by a different amount, so the petals of the three rings do
    // not line up.
    const angle = (i / count) * Math.PI * 2 + reach * 5;
    // The lengths vary through a sine and not a random function, because the rings are made before
    // there is a frame.
    const long = reach * (0.98 + Math.sin(i * 2.3) * 0.08);
    const at = (along: number, aside: number) => [
      Math.cos(angle) * along - Math.sin(angle) * aside,
      Math.sin(angle) * along + Math.cos(angle) * aside,
    ];
    // Each point is an array, which the template turns into "x,y", a form that path data accepts.
    path.push(
      ...shape(
        `M ${at(0.3, -0.1)} Q ${at(long * 0.7, -0.2)} ${at(long, 0)} ` +
          `Q ${at(long * 0.7, 0.2)} ${at(0.3, 0.1)} Z`,
      ),
    );
  }
  return path;
}

const petals = [ringOfPetals(17, 1), ringOfPetals(15, 0.92), ringOfPetals(13, 0.8)];

/** Seeds stand in the spirals that the golden angle makes. */
const seeds = Array.from({ length: 86 }, (_, i) => {
  // Starting at 4 leaves the centre free. The radius runs from 0.092 to about 0.434, inside the
  // dark disc of 0.47.
  const [angle, radius] = [(i + 4) * 2.39996, 0.046 * Math.sqrt(i + 4)];
  return speck(Math.cos(angle) * radius, Math.sin(angle) * radius, 0.014);
}).flat();

function sunflower({ canvas, unit }: Frame, x: number, y: number, size: number, angle: number) {
  const draw = () => {
    ['#f0a01e', '#ffc52e', '#ffd95a'].forEach((color, i) => canvas.fill(petals[i], color));
    canvas.fill(ellipse(0, 0, 0.47), {
      from: [-0.08, -0.08],
      radius: 0.5,
      colors: ['#3a2213', '#59331a', '#8a4f1f', '#4a2a15'],
    });
    // Seeds would be too fine to see on small flowers. The size passes 2 units from the fourth row
    // on, so the three farthest rows go without.
    if (size > unit * 2) canvas.fill(seeds, '#d6923f90');
  };
  canvas.at(x, y, [size, size * 0.94], draw, angle);
}

function leavesOfRow({ width, random }: Frame, y: number, size: number): Path {
  const leaves: Path = [];
  // Leaves stand 0.8 sizes apart and start and end beyond the edges, so the random shifts leave no
  // bare border.
  for (let x = -size; x < width + size * 2; x += size * 0.8) {
    const place = x + between(random, -0.4, 0.4) * size;
    const height = y + size * between(random, 0.7, 1.5);
    leaves.push(...speck(place, height, size * 0.75, size * 0.42, between(random, -0.7, 0.7)));
  }
  return leaves;
}

export const sunflowers: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const horizon = height * 0.42;
  fillDown(frame, 0, horizon, ['#2f86d1', '#6db4ea', '#bfe2f5', '#f5f3df']);
  for (const [x, y, size] of [
    [0.16, 0.5, 50],
    [0.7, 0.38, 64],
    [0.42, 0.82, 34],
    [0.97, 0.84, 36],
  ]) {
    cloud(frame, x * width, y * horizon, size * unit, '#cfe3f3');
  }
  canvas.fill(ridge(frame, horizon - unit * 4, unit * 4, 0.5), '#6f9a70');
  fillDown(frame, horizon, height, ['#c9b23f', '#8b9a35', '#48702c', '#1f4320']);
  const rows = 11;
  for (let row = 0; row < rows; row++) {
    // Squaring packs the far rows together and spreads the near ones. Row 5 has a depth of 0.25
    // and flowers of 4.4 units, the last row 14.9.
    const depth = (row / (rows - 1)) ** 2;
    const y = horizon + unit * 1.5 + depth * (height - horizon - unit * 8);
    const size = unit * (0.9 + depth * 14);
    const green = mix('#6d8a35', '#1f4a22', depth);
    canvas.fill(leavesOfRow(frame, y, size), {
      from: [0, y],
      to: [0, y + size * 2],
      colors: [lighter(green, 0.16), green],
    });
    let x = between(random, -0.5, 1) * size;
    while (x < width + size) {
      const top = y + between(random, -0.35, 0.35) * size;
      canvas.fill(stroke([[x, top, x + size * 0.1, top + size * 3]], size * 0.16), '#4d7a2e');
      sunflower(frame, x, top, size, between(random, -0.4, 0.4));
      // A flower is about 2 sizes wide and the next stands 1.7 to 2.5 further on, so some overlap
      // and others leave a gap.
      x += size * between(random, 1.7, 2.5);
    }
  }
  // Sunlight from the upper right goes on last and tints the flowers as well as the sky.
  light(frame, width * 0.9, 0, unit * 80, '#fff0b0', 0.3);
};
