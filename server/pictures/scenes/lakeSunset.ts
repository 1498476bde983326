/*
 * Paints a lake at sunset from back to front: sky, glow, clouds, sun, two ranges of hills, water,
 * jetty and reeds. The horizon and the position of the sun are fixed first, and the glow, the
 * hills and the glitter on the water are placed from them. Later fills cover earlier ones, so the
 * order of the steps is part of the picture.
 */
import { type Scene, between, fillDown, light, ridge, shimmer } from './scenery';
import { faded, mix } from '../drawing/colors';
import { type Path, box, ellipse, shape, stroke } from '../drawing/shapes';

export const lakeSunset: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const horizon = height * 0.56;
  const sun = { x: width * 0.62, y: horizon - unit * 7 };
  fillDown(frame, 0, horizon, ['#2b2a5e', '#6a3f86', '#c95a80', '#f58a5f', '#ffc46b', '#ffe0a0']);
  light(frame, sun.x, sun.y, unit * 60, '#ff9a50', 0.55);
  for (let i = 0; i < 11; i++) {
    const y = horizon * between(random, 0.12, 0.8);
    const long = unit * between(random, 14, 46);
    // Clouds nearer the horizon take more of the orange, those higher up more of the violet.
    const color = mix('#7d3f8c', '#f2785c', (y / horizon) ** 0.8);
    const x = random() * width;
    canvas.fill(
      [
        ...ellipse(x, y, long, unit * 1.1),
        ...ellipse(x + long * 0.3, y - unit * 1.2, long * 0.5, unit * 0.9),
      ],
      faded(color, 0.75),
      { blur: unit * 1.6 },
    );
  }
  canvas.fill(ellipse(sun.x, sun.y, unit * 5), '#fff3c9', { blur: unit * 0.5 });
  canvas.fill(ridge(frame, horizon - unit * 13, unit * 12, 0.45), '#a2557c');
  canvas.fill(ridge(frame, horizon - unit * 6.5, unit * 6, 0.55), '#5f3a69');

  // The ridges reach down to the bottom of the picture, so the water must be painted after them to
  // cut them off at the horizon.
  fillDown(frame, horizon, height, ['#f9a765', '#d96f72', '#8a4a83', '#3c2f66', '#211f49']);
  // The colour of the nearer hills fades out over 7 units and reads as their reflection.
  fillDown(frame, horizon, horizon + unit * 7, ['#5f3a69d0', '#5f3a6900']);
  shimmer(frame, sun.x, horizon + unit, height, unit * 9, '#ffe3a8c0', 170);
  shimmer(frame, width / 2, horizon + unit * 4, height, width * 0.6, '#ffffff16', 160);
  shimmer(frame, width / 2, horizon + unit * 4, height, width * 0.6, '#1b1a4030', 160);

  // A jetty that leads the eye out to the sun.
  const [left, tip] = [width * 0.16, width * 0.45];
  // The near end lies 2 units below the picture, so its edge is not seen.
  const [near, far] = [height + unit * 2, horizon + unit * 15];
  canvas.fill(
    [
      [
        left - unit * 16,
        near,
        tip - unit * 2.2,
        far,
        tip + unit * 2.2,
        far,
        left + unit * 20,
        near,
      ],
    ],
    {
      from: [0, far],
      to: [0, near],
      colors: ['#4b2f55', '#1d1836'],
    },
  );
  for (let i = 1; i < 15; i++) {
    // Squaring crowds the planks towards the far end, as perspective does: plank 1 lies at 0.004
    // of the way and plank 14 at 0.87.
    const depth = (i / 15) ** 2;
    const y = far + (near - far) * depth;
    const middle = tip + (left + unit * 2 - tip) * depth;
    // Half the jetty's width grows from 2.2 units at the tip to 18 at the near end, matching the
    // corners of the shape above. The posts repeat the same formula, so change all three together.
    const half = unit * (2.2 + 15.8 * depth);
    canvas.fill(
      stroke([[middle - half, y, middle + half, y]], unit * (0.1 + depth * 0.5)),
      '#120f2890',
    );
  }
  for (const side of [-1, 1]) {
    for (const depth of [0, 0.16, 0.5]) {
      const y = far + (near - far) * depth;
      const x = tip + (left + unit * 2 - tip) * depth + side * unit * (2.2 + 15.8 * depth);
      const size = unit * (1 + depth * 5);
      canvas.fill(box(x - size * 0.3, y - size * 2.4, size * 0.6, size * 4, size * 0.2), '#1d1836');
    }
  }
  const reeds: Path = [];
  for (let i = 0; i < 46; i++) {
    // The power makes the reeds stand closest together at the right edge and thin out over 34
    // units.
    const x = width - random() ** 1.4 * unit * 34;
    const size = unit * between(random, 12, 34);
    const lean = between(random, -0.2, 0.12) * size;
    reeds.push(
      ...stroke(
        shape(`M ${x} ${height + 5} Q ${x} ${height - size * 0.6} ${x + lean} ${height - size}`),
        unit * 0.5,
        unit * 0.12,
      ),
    );
    if (i % 5 === 0) reeds.push(...ellipse(x + lean, height - size, unit * 0.6, unit * 2.6, -0.1));
  }
  canvas.fill(reeds, '#17132e');
};
