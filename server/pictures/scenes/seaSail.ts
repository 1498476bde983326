/*
 * Paints a sailing boat on a bright sea. Sky, clouds and coast come first, then the water with
 * several layers of flecks, then the boat and a few birds. The boat is drawn in its own small
 * coordinate system with the mast at x = 0 and the waterline near y = 8, so moving or resizing it
 * takes one change to the call that places it.
 */
import { bird, type Scene, between, cloud, fillDown, ridge, shimmer } from './scenery';
import { faded } from '../drawing/colors';
import { type Path, ellipse, shape, speck, stroke } from '../drawing/shapes';

export const seaSail: Scene = (frame) => {
  const { canvas, width, height, unit, random } = frame;
  const horizon = height * 0.5;
  fillDown(frame, 0, horizon, ['#3f93d6', '#7fbfe9', '#cfeaf5', '#fdf3de']);
  for (const [x, y, size] of [
    [0.2, 0.42, 46],
    [0.78, 0.3, 58],
    [0.52, 0.68, 30],
    [0.95, 0.74, 36],
    [0.05, 0.8, 30],
  ]) {
    cloud(frame, x * width, y * horizon, size * unit, '#d3e5f1');
  }
  // The edge of the coast runs from 6 units above the horizon to 2 below it. Where it dips under,
  // the sea painted next hides it and the land breaks off.
  const coast = ridge(frame, horizon - unit * 6, unit * 8, 0.5);
  canvas.fill(coast, {
    from: [0, horizon - unit * 6],
    to: [0, horizon],
    colors: ['#7ea9bd', '#b3ced6'],
  });
  fillDown(frame, horizon, height, ['#8fd0d8', '#3aa6bf', '#1b7fa6', '#115b86', '#0d4570']);
  for (const [color, count] of [
    ['#ffffff30', 240],
    ['#0b4a7440', 220],
    ['#a8f0ea30', 160],
  ] as const) {
    shimmer(frame, width / 2, horizon + unit * 0.6, height, width * 0.75, color, count);
  }
  shimmer(frame, width * 0.3, horizon + unit * 0.6, height, unit * 16, '#fffbe6a0', 120);

  canvas.at(width * 0.56, horizon + unit * 13, unit * 0.62, () => {
    // The ripples are not painted themselves. They serve as the clip for the mirrored sails, which
    // therefore show up as separate streaks.
    const ripples: Path = [];
    for (let y = 8; y < 50; y += between(random, 1.6, 3.4)) {
      // Streaks get thinner further down: the factor falls from 1.07 at y = 8 to about 0.37 near y
      // = 50.
      ripples.push(
        ...speck(between(random, -5, 5), y, 30, between(random, 0.4, 1) * (1.2 - y / 60)),
      );
    }
    for (const [sail, color] of [
      ['M 2 8 L 30 8 C 24 24 14 38 2 50 Z', '#f4fbff'],
      ['M -2 8 L -27 8 C -16 22 -8 34 -2 46 Z', '#ff8a70'],
    ]) {
      canvas.fill(
        shape(sail),
        { from: [0, 8], to: [0, 50], colors: [faded(color, 0.75), faded(color, 0.1)] },
        { clip: ripples, blur: 1.4 },
      );
    }
    // The mast comes before the sails and the hull, so that the hull covers its foot.
    canvas.fill(stroke([[0, 0, 0, -62]], 1.1), '#6a4a35');
    canvas.fill(shape('M 2 -60 C 15 -44 24 -24 27 -7 C 18 -4 10 -4 2 -6 Z'), {
      from: [2, -40],
      to: [27, -20],
      colors: ['#ffffff', '#fff6e6', '#e3dccf'],
    });
    canvas.fill(shape('M -2 -54 C -8 -36 -16 -20 -24 -7 C -16 -4 -8 -5 -2 -7 Z'), {
      from: [-22, -20],
      to: [0, -30],
      colors: ['#ff7f5e', '#e2523f'],
    });
    canvas.fill(shape('M 0 -62 L 0 -57 L 8 -60 Z'), '#ffcf4a');
    canvas.fill(shape('M -27 -2 L 29 -2 C 26 5 22 8 17 8 L -15 8 C -21 8 -25 4 -27 -2 Z'), {
      from: [0, -2],
      to: [0, 8],
      colors: ['#ffffff', '#c9d8e2'],
    });
    canvas.fill(shape('M -26 0.6 L 28 0.6 L 27 2.4 L -25 2.4 Z'), '#2a5a8a');
    canvas.fill(
      shape('M -16.6 -1.6 C -16 -6.4 -14.6 -7.6 -13 -7.6 C -11.4 -7.6 -9.6 -6.4 -9 -1.6 Z'),
      '#f2b632',
    );
    canvas.fill(ellipse(-12.6, -9.6, 1.9), '#7a4a35');
    // The foam goes on last and hides the hard line between hull and water.
    canvas.fill(stroke(shape('M -31 8.4 Q -20 6.6 -8 8.6 Q 8 10.4 34 8'), 1.3), '#ffffffc0');
  });
  for (let i = 0; i < 4; i++) {
    // The birds keep to the left of the mast and well above the horizon.
    const [x, y] = [width * between(random, 0.2, 0.45), horizon * between(random, 0.35, 0.72)];
    const size = unit * between(random, 1.2, 2.2);
    bird(frame, x, y, size, '#ffffff');
  }
};
