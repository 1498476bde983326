/*
 * Paints potted plants on a shelf against a sunlit wall, with ivy hanging in front. Wall, light,
 * shelf and its shadow are laid down first, then the pots, whose shape comes from drawPot, and the
 * ivy last.
 */
import { drawPot } from './indoors';
import { type Scene, fillDown } from './scenery';
import { type Path, box, shape, stroke } from '../drawing/shapes';

export const plants: Scene = (frame) => {
  const { canvas, width, height, unit } = frame;
  const shelf = height * 0.78;
  fillDown(frame, 0, height, ['#f3e7d6', '#e9d5bd', '#dcc0a2']);
  // Window light falls on the wall in two slanted fields.
  for (const x of [0.08, 0.42]) {
    const left = width * x;
    canvas.fill(
      [
        [
          left,
          height * 0.06,
          left + unit * 30,
          height * 0.02,
          left + unit * 44,
          height * 0.62,
          left + unit * 13,
          height * 0.66,
        ],
      ],
      '#fffbe870',
      { blur: unit * 1.6 },
    );
  }
  // Wide pictures get four pots and others three. The lists of scales, pots and leaves are read by
  // the same index, so they need at least as many entries as the longer list here.
  const places = width > height * 1.15 ? [0.17, 0.4, 0.63, 0.85] : [0.22, 0.52, 0.8];
  const pots = ['#f4f0ea', '#d9704f', '#4f7f8f', '#e5b04a'];
  const leaves = ['#2f8f5c', '#6aa84f', '#3c7f6a', '#86b04a'];
  canvas.fill(box(0, shelf, width, unit * 3.4), {
    from: [0, shelf],
    to: [0, shelf + unit * 3.4],
    colors: ['#c98f5c', '#9a6238'],
  });
  canvas.fill(box(0, shelf + unit * 3.4, width, unit * 6), {
    from: [0, shelf + unit * 3.4],
    to: [0, shelf + unit * 9.4],
    colors: ['#6a422880', '#6a422800'],
  });
  places.forEach((place, i) => {
    drawPot(
      frame,
      width * place,
      shelf + unit * 0.6,
      unit * [1.05, 0.72, 0.94, 0.7][i],
      pots[i],
      leaves[i],
    );
  });
  // Ivy that hangs down from above.
  const ivy: Path = [];
  for (let strand = 0; strand < 5; strand++) {
    const x = width * 0.72 + strand * unit * 6;
    const long = unit * [26, 38, 30, 44, 24][strand];
    canvas.fill(
      stroke(shape(`M ${x} -5 Q ${x + unit * 3} ${long / 2} ${x} ${long}`), unit * 0.35),
      '#3f7a4a',
    );
    for (let y = unit * 3; y < long; y += unit * 3.1) {
      // Dividing by the spacing of 3.1 units and rounding gives 1, 2, 3 and so on, so the leaves
      // alternate sides even though the first sits at 3 units.
      const side = Math.round(y / unit / 3.1) % 2 ? 1 : -1;
      // The strand's control point is 3 units aside, which bends the curve by 1.5 at its middle.
      // The sine follows that bend closely enough for the leaves to stay on the stem.
      const stem = x + Math.sin((y / long) * Math.PI) * unit * 1.5;
      ivy.push(
        ...shape(
          `M ${stem} ${y} C ${stem + side * unit * 1} ${y - unit * 2.4} ${stem + side * unit * 4} ${y - unit * 2} ${stem + side * unit * 4.4} ${y + unit * 1.2} C ${stem + side * unit * 2.6} ${y + unit * 2.4} ${stem + side * unit * 0.8} ${y + unit * 1.6} ${stem} ${y} Z`,
        ),
      );
    }
  }
  canvas.fill(ivy, { from: [0, 0], to: [0, unit * 44], colors: ['#2f7a4a', '#7fbf6a'] });
};
